#include "battle/view/effects/AlbumAttacks.h"

#include <algorithm>

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"

namespace {

Registered<Destroy> registered;

constexpr std::pair<std::string_view, const char*> attacks[] = {
    {"LOL", "LOL_Scratch"},    {"SEA", "SEA_WaterShot"},  {"SCI", "SCI_GridScan"},
    {"SPA", "SPA_EnergyBall"}, {"PAL", "PAL_Footstep01"}, {"ARTS", "ARTS_PaintSplat"},
    {"EXP", "EXP_ClockHands"},
};

}  // namespace

std::string AlbumAttacks::SelectPrefabBasedOnAlbum(const std::string& albumKey) {
  const auto* found = std::ranges::find(attacks, albumKey, [](const auto& attack) { return attack.first; });
  return std::string("Game/AlbumAttacks/") + (found == std::end(attacks) ? attacks : found)->second;
}

void AlbumAttacks::Play(const std::string& albumKey, Object& layer) {
  Templates::Create(SelectPrefabBasedOnAlbum(albumKey), layer);
}

void Destroy::Bind(Binder& bind) { bind.Value("destroyTime", destroyTime); }

void Destroy::Start() {
  After(destroyTime, [this] { object().Destroy(); });
}
