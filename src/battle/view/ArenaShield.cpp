#include "battle/view/ArenaShield.h"

#include "battle/view/ArenaTexts.h"
#include "engine/core/Tweens.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<ArenaShield> registered;
}

void ArenaShield::Bind(Binder& bind) {
  bind("arenaShield", arenaShield)("arenaName", arenaName)("arenaBoost", arenaBoost);
  bind("roundNumber", roundNumber)("infoText", infoText);
}

void ArenaShield::SetArena(int round, const std::string& arenaKey, int64_t boostValue) {
  roundNumber->SetText(std::to_string(round));
  arenaBoost->SetText(fmt::format("{:+}", boostValue));
  const std::string graphic = ArenaTexts::RoundGraphic(arenaKey);
  if (graphic.empty()) return;
  arenaShield->SetSprite(graphic);
  arenaName->SetText(ToUpper(ArenaTexts::NameOf(arenaKey)));
}

void ArenaShield::SetInfo(const std::string& line) {
  infoText->SetText(line);
  infoText->object().SetActive(!line.empty());
}

void ArenaShield::Toggle() {
  object().SetActive(!object().ActiveSelf());
  KillTweens(object());
  object().rect.SetScale(0);
  TweenTo(object(), Property::Scale, 1, 0.2).Ease(Easing::OutBack);
}
