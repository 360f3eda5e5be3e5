#include "battle/view/LockCardStatusView.h"

#include "app/Localised.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<LockCardStatusView> registered;
constexpr int unlockingCount = 4;
}  // namespace

void LockCardStatusView::Bind(Binder& bind) {
  bind("lockIcon", lockIcon)("countLabel", countLabel)("tooltip", tooltip);
  bind.Action("ShowTooltip", &LockCardStatusView::ShowTooltip);
}

void LockCardStatusView::UpdateLockStatus(const PlayerValues& playerValues) {
  const int count = static_cast<int>(std::ranges::count_if(playerValues.CardsInHand(), &GameCard::IsLocked));
  if (count == lockedCardsCount) return;
  auto& group = object().GetOrAdd<CanvasGroup>();
  KillTweens(group);
  TweenTo(group, Property::Opacity, count > 0 ? 1.0f : 0.0f, 0.5).Delay(count > 0 ? 0 : 1);
  lockedCardsCount = count;
  if (count == 0) return;
  countLabel->SetText(fmt::format("{}/{}", count, unlockingCount));
  lockIcon->SetSprite(count < unlockingCount ? "Game/Lock/lock" : "Game/Lock/unlock");
  Punch(*lockIcon, Property::RotationLongWay, 15, 0.5, 4);
}

void LockCardStatusView::ShowTooltip() {
  if (lockedCardsCount == 0 || tooltip->ActiveSelf()) return;
  tooltip->GetInChildren<Text>()->SetText(
      Localised::Of("[NUMBER]/4 Locked Cards\\n (Cards", lockedCardsCount));
  tooltip->SetActive(true);
  After(2.5, [this] { tooltip->SetActive(false); });
}
