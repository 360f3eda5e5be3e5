#include "ui/overlay/NotificationController.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/images/PlayerPicture.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<NotificationController> registered;
constexpr float shownAt = -168;  // the title and the way back stay in sight
constexpr float hiddenAt = 420;  // above the screen, notch and all
}  // namespace

void NotificationController::BindBase(Binder& bind) {
  bind.Optional("titleLabel", titleLabel).Optional("subtitleLabel", subtitleLabel).Optional("avatar", avatar);
  bind.Value("closeDelay", closeDelay).Value("comesWithOthers", comesWithOthers);
}

void NotificationController::ShowPlayer(const std::string& custId, const std::string& title,
                                        const std::string& name) {
  auto& banner =
      CanvasOverlay::Instance()->Notify<NotificationController>("Notifications/PlayerNotification");
  banner.SetAvatar(custId);
  banner.SetText(title, true);
  banner.SetText(name, false);
}

void NotificationController::SetText(const std::string& text, bool isTopText) {
  if (Text* label = isTopText ? titleLabel : subtitleLabel; label && !text.empty()) label->SetText(text);
}

void NotificationController::SetAvatar(const std::string& custId) {
  if (!avatar) return;
  avatar->SetActive(!custId.empty());
  if (custId.empty()) return;
  if (auto* picture = avatar->GetInChildren<PlayerPicture>()) picture->ShowPlayer(custId);
}

// Below those that are there already.
float NotificationController::FreePlace() const {
  constexpr float gap = 12;
  float free = shownAt;
  const auto isTaken = [&](const auto& one) {
    const auto* other = one->template Get<NotificationController>();
    return other && other != this && other->place == free;
  };
  while (std::ranges::any_of(object().Parent()->Children(), isTaken)) free -= object().rect.Height() + gap;
  return free;
}

// Not on its way, which crosses the navigation bar.
void NotificationController::TakeTouches(bool takes) {
  object().GetOrAdd<CanvasGroup>().blocksTouches = takes;
}

void NotificationController::Appear() {
  closing = false;
  place = FreePlace();
  TakeTouches(false);
  KillTweens(object());
  object().rect.SetAnchoredPosition({0, hiddenAt});
  TweenTo(object(), Property::AnchoredY, place, 0.4).Ease(Easing::OutBack);
  stay = StartRoutine(Stay());
}

Routine NotificationController::Stay() {
  co_await Seconds(0.4);
  TakeTouches(true);
  co_await Seconds(closeDelay);
  Close();
}

void NotificationController::Close() {
  if (closing) return;
  closing = true;
  stay.Stop();
  TakeTouches(false);
  StopHandlingBack();
  KillTweens(object());
  TweenTo(object(), Property::AnchoredY, hiddenAt, 0.25).Ease(Easing::InQuad).OnComplete([this] {
    CleanUp();
  });
}

void NotificationController::OnDrag(Pointer& pointer) {
  if (pointer.position.y > pointer.pressPosition.y) Close();
}
