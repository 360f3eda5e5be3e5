#include "battle/view/ArenaBonusController.h"

#include "battle/view/ArenaTexts.h"
#include "engine/ui/Clips.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<ArenaBonusController> registered;
}

void ArenaBonusController::Bind(Binder& bind) {
  bind("bonusText", bonusText);
  for (const char* part : {"segment1", "segment2", "segment3", "segment4", "segment5", "segment6"})
    bind(part, segments.emplace_back());
}

void ArenaBonusController::Awake() {
  object().Get<Clips>()->ended.Add(this, [this](const std::string&) { object().SetActive(false); });
}

void ArenaBonusController::SetCollectionBoost(const std::string& collectionKey, int boost) {
  const std::string first = ArenaTexts::Segment(collectionKey, 1);
  if (first.empty()) return;
  bonusText->SetText(fmt::format("{:+}", boost));
  for (size_t i = 0; i < segments.size(); i++)
    segments[i]->SetSprite(ArenaTexts::Segment(collectionKey, static_cast<int>(i) + 1));
  object().SetActive(false);  // from its beginning
  object().SetActive(true);
}
