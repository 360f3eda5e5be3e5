#include "ui/NotificationController.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<NotificationController> registered;
constexpr float shownAt = -20, hiddenAt = 420;  // above the screen, notch and all
}  // namespace

void NotificationController::Bind(Binder& bind) {
  bind.Optional("titleLabel", titleLabel).Optional("subtitleLabel", subtitleLabel).Optional("avatar", avatar);
  bind.Value("closeDelay", closeDelay);
}

void NotificationController::SetText(const std::string& text, bool isTopText) {
  if (Text* label = isTopText ? titleLabel : subtitleLabel; label && !text.empty()) label->SetText(text);
}

void NotificationController::SetAvatar(const std::string& custId) {
  if (avatar) avatar->SetActive(!custId.empty());
}

void NotificationController::OnEnable() {
  BackHandler::OnEnable();
  closing = false;
  object().rect.SetAnchoredPosition({0, hiddenAt});
  TweenTo(object(), Property::AnchoredY, shownAt, 0.4).Ease(Easing::OutBack);
  stay = After(0.4 + closeDelay, [this] { Close(); });
}

void NotificationController::Close() {
  if (closing) return;
  closing = true;
  stay.Cancel();
  StopHandlingBack();
  KillTweens(object());
  TweenTo(object(), Property::AnchoredY, hiddenAt, 0.25).Ease(Easing::InQuad).OnComplete([this] {
    CleanUp();
  });
}

void NotificationController::OnDrag(Pointer& pointer) {
  if (pointer.position.y > pointer.pressPosition.y) Close();
}
