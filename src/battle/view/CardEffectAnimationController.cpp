#include "battle/view/CardEffectAnimationController.h"

#include "app/Localised.h"
#include "engine/core/Sequence.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Theme.h"

namespace {
Registered<CardEffectAnimationController> onCards;
Registered<PlayerEffectAnimationController> onCounters;
}  // namespace

void CardEffectAnimationController::Bind(Binder& bind) {
  bind("effectLabel", effectLabel);
  bind.Value("positiveRed", positiveRed).Value("icon", icon);
}

void CardEffectAnimationController::PlayEffect(int value) {
  const double now = world().clock.time;
  if (totalBoost == 0 || now - lastTriggeredTime >= summed) {
    totalBoost = 0;
    lastTriggeredTime = now;
  }
  totalBoost += value;
  Show(fmt::format("{}{}{}", totalBoost > 0 ? "+" : "", totalBoost,
                   icon.empty() ? "" : "<sprite name=\"" + icon + "\">"),
       positiveRed ? totalBoost > 0 : totalBoost < 0);
}

void CardEffectAnimationController::Show(const std::string& words, bool bad) {
  effectLabel->SetText(words);
  effectLabel->color = Theme::Get().ColorOf(bad ? ThemeColour("danger") : "good");
  Object& label = effectLabel->object();
  KillTweens(label);
  showing.Kill();
  label.SetActive(true);
  label.rect.SetScale(0.3f);
  label.rect.SetAnchoredPosition({0, 0});
  showing = Sequence(this)
                .Append(TweenTo(label, Property::Scale, 1, 0.25).Ease(Easing::OutBack))
                .Join(TweenTo(label, Property::AnchoredY, 46, 1.1).Ease(Easing::OutSine))
                .Append(TweenTo(*effectLabel, Property::Opacity, 0, 0.3))
                .Call([this] { ResetUI(); });
}

void CardEffectAnimationController::ResetUI() {
  totalBoost = 0;
  effectLabel->object().SetActive(false);
}

void PlayerEffectAnimationController::PlayEffect(int value, bool perTurn) {
  const double now = world().clock.time;
  if (perTurn != currentPerTurn || now - lastTriggeredTime >= summed) {
    totalBoost = 0;
    lastTriggeredTime = now;
  }
  currentPerTurn = perTurn;
  totalBoost += value;
  Show(fmt::format("{}{}{}", totalBoost < 0 ? "" : "+", totalBoost,
                   perTurn ? " " + Localised::Of("PER_TURN_SUFFIX") : ""),
       totalBoost < 0);
}

void PlayerEffectAnimationController::Bind(Binder& bind) {
  CardEffectAnimationController::Bind(bind);
  bind("arrowCircle", arrowCircle);
}

void PlayerEffectAnimationController::Show(const std::string& words, bool bad) {
  CardEffectAnimationController::Show(words, bad);
  arrowCircle->object().SetActive(true);
  arrowCircle->color = effectLabel->color.WithAlpha(0.6f);
  KillTweens(arrowCircle);
  TweenTo(*arrowCircle, Property::RotationLongWay, bad ? 720 : -720, 1.5).Relative();
}

void PlayerEffectAnimationController::ResetUI() {
  CardEffectAnimationController::ResetUI();
  arrowCircle->object().SetActive(false);
}
