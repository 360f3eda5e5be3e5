#include "gallery/BattleEffectsPage.h"

#include "battle/view/effects/BattleEffect.h"
#include "battle/view/effects/CardTransformHopAnimations.h"
#include "battle/view/effects/GameAgentOriginView.h"
#include "cards/db/DatabaseManager.h"
#include "cards/views/CardManagerView.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"

namespace {
Registered<BattleEffectsPage> registered;
}

void BattleEffectsPage::Bind(Binder& bind) {
  bind("source", source)("target", target)("face", face)("names", names)("beams", beams);
}

void BattleEffectsPage::Start() {
  for (const auto& [place, code] : {std::pair(source, "TYRANNOSAURUS"), std::pair(target, "CLOWNFISH")}) {
    auto* card = place->GetInChildren<CardManagerView>();
    card->forceOwned = true;
    card->LoadCardModel(DatabaseManager::GetCardModelWithCode(code));
    if (card->needTag) card->needTag->SetActive(false);
  }
  for (const BattleEffect::Look& look : BattleEffect::Looks())
    Offer(look.name, [this, &look] { BattleEffect::Play(look.name, *target, nullptr, face); });
  for (const char* album : {"SPA", "SEA", "ARTS", "PAL", "LOL", "TECH"})
    Offer(fmt::format("hop {}", album),
          [this, album] { CardTransformHopAnimations::PlayCardHop(*source, album); });
  Offer("good beam", [this] { ShowBeam(true); });
  Offer("bad beam", [this] { ShowBeam(false); });
}

void BattleEffectsPage::Offer(const std::string& name, std::function<void()> play) {
  Object& button = Templates::Create("Battle/CheatButton", *names);
  button.Child("label")->Get<Text>()->SetText(name);
  button.Get<Button>()->clicked.Add(this, std::move(play));
}

void BattleEffectsPage::ShowBeam(bool isPositive) {
  beams->TryClearAllSimpleTargetingBeams();
  beams->PlaySimpleTargetingBeamAppearOnly(nullptr, *source, *target, isPositive, false);
}
