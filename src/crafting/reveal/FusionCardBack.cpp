#include "crafting/reveal/FusionCardBack.h"

#include "engine/core/Binder.h"
#include "engine/data/Log.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Panel.h"

namespace {
Registered<FusionCardBack> registered;
constexpr std::string_view cardBackAlbumKeys[] = {"LOL", "SEA",  "SPA", "PAL", "SCI",
                                                  "EXP", "ARTS", "GEO", "TECH"};
}  // namespace

void FusionCardBack::Bind(Binder& bind) {
  BaseParticleHandler::Bind(bind);
  bind("albumSign", albumSign)("edgeEffectImage", edgeEffectImage);
  bind("ultraFusionParticlesContainer", ultraFusionParticlesContainer);
  bind("miniBurst", ultraFusionParticlesMiniBurst);
}

void FusionCardBack::SetCardBackVisible(const std::string& albumKey, bool ultra) {
  if (std::ranges::find(cardBackAlbumKeys, albumKey) == std::end(cardBackAlbumKeys))
    return LogError("Invalid album code given to fusion animation card back setup.");
  albumSign->SetSprite("CardBacks/" + albumKey + "_Icon");
  edgeEffectImage->color = AlbumsData::ColourOf(albumKey);
  Recolour(albumKey);
  ultraFusionParticlesContainer->SetActive(ultra);
  object().SetActive(true);
}
