#include "battle/view/RoundShieldTweens.h"

#include "app/Localised.h"
#include "battle/view/BattlePace.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<RoundShieldTweens> registered;
}

void RoundShieldTweens::Bind(Binder& bind) {
  bind("winShield", winShieldObject)("lossShield", lossShieldObject)("shieldRoundText", roundText);
  bind("ribbon", ribbons);
}

void RoundShieldTweens::UnrollRibbons() {
  for (const auto& ribbon : ribbons) {
    ribbon->ResetFillDirection();
    ribbon->ReverseFillDirection();
    ribbon->SetFillAmount(0);
    TweenTo(ribbon, &ImageFillChain::GetFillAmount, &ImageFillChain::SetFillAmount, 1, BattlePace::shieldIn)
        .Delay(BattlePace::shieldIn / 4);
  }
}

Routine RoundShieldTweens::Play(bool hasWon, int currentRoundNumber, RoundLozengeView& target) {
  const Ref<RoundLozengeView> token = target;
  winShieldObject->SetActive(hasWon);
  lossShieldObject->SetActive(!hasWon);
  roundText->SetText(Localised::Of("ROUND [NUMBER]", currentRoundNumber + 1));
  object().SetActive(true);
  object().rect.SetAnchoredPosition({0, 0});
  object().rect.SetScale(0.2f);
  TweenTo(object(), Property::Scale, 1, BattlePace::shieldIn).Ease(Easing::OutBack);
  UnrollRibbons();
  co_await Seconds(BattlePace::shieldIn + BattlePace::shieldStays);
  if (token) TweenTo(object(), Property::Position, token->object().rect.Position(), BattlePace::shieldOut);
  TweenTo(object(), Property::Scale, 0.1f, BattlePace::shieldOut).Ease(Easing::InQuad);
  co_await Seconds(BattlePace::shieldOut);
  object().SetActive(false);
  if (token) token->ShowWinner(hasWon);
}
