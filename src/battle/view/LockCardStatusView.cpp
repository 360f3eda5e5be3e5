#include "battle/view/LockCardStatusView.h"

#include "app/Localised.h"
#include "battle/view/effects/BattleEffect.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<LockCardStatusView> registered;
constexpr float collapsed = 43, expanded = 86;  // heights of a pip
}  // namespace

void LockCardStatusView::Bind(Binder& bind) {
  bind("lockIcon", lockIcon)("pip", pips)("lightOverlay", lightOverlays)("tooltip", tooltip);
  bind.Action("ShowTooltip", &LockCardStatusView::ShowTooltip);
}

void LockCardStatusView::UpdateLockStatus(const PlayerValues& playerValues) {
  const int count = static_cast<int>(std::ranges::count_if(playerValues.CardsInHand(), &GameCard::IsLocked));
  if (count == lockedCardsCount) return;
  auto& group = object().GetOrAdd<CanvasGroup>();
  KillTweens(group);
  TweenTo(group, Property::Opacity, count > 0 ? 1.0f : 0.0f, 0.5).Delay(count > 0 ? 0 : 1);
  lockedCardsCount = count;
  const auto locked = static_cast<size_t>(count);
  for (size_t i = 0; i < pips.size(); i++) lightOverlays[i]->SetActive(i >= locked);
  MoveLockTo(std::clamp<size_t>(locked, 1, pips.size()) - 1);
  if (count == 0) return;
  const bool opens = locked >= pips.size();
  lockIcon->SetSprite(opens ? "Game/Lock/unlock" : "Game/Lock/lock");
  if (opens) BattleEffect::Play("unlock", lockIcon->object());
}

void LockCardStatusView::Break() {
  constexpr double eachAfter = 0.15;
  BattleEffect::Play("unlock", lockIcon->object());
  Punch(object(), Property::Scale, 0.4f, 0.8, 3, 0.4f);
  for (size_t i = 0; i < pips.size(); i++)
    After(eachAfter * static_cast<double>(pips.size() - i), [this, i] {
      lightOverlays[i]->SetActive(true);
      Punch(pips[i], Property::Scale, 0.6f, 0.3, 2);
    });
}

void LockCardStatusView::MoveLockTo(size_t pip) {
  if (pip == lockedIndex) return;
  TweenTo(pips[std::exchange(lockedIndex, pip)], Property::Height, collapsed, 0.1);
  TweenTo(pips[pip], Property::Height, expanded, 0.1);
  KillTweens(lockIcon);
  lockIcon->object().rect.SetAngle(0);
  TweenTo(*lockIcon, Property::LocalX, pips[pip]->rect.LocalPosition().x, 0.3).Delay(0.1);
  Punch(*lockIcon, Property::RotationLongWay, -15, 0.3, 4).Delay(0.1);
}

void LockCardStatusView::ShowTooltip() {
  if (lockedCardsCount == 0 || tooltip->ActiveSelf()) return;
  tooltip->GetInChildren<Text>()->SetText(
      Localised::Of("[NUMBER]/4 Locked Cards\\n (Cards", lockedCardsCount));
  tooltip->SetActive(true);
  After(2.5, [this] { tooltip->SetActive(false); });
}
