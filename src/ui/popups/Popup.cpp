#include "ui/popups/Popup.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/core/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Focus.h"
#include "engine/ui/SceneChange.h"
#include "engine/ui/TweenPlayer.h"

namespace {
Registered<Popup> registered;
// Before it comes or goes, all that will be seen is drawn: nearly clear or nearly opaque, it hides that.
constexpr float hint = 0.001f;
constexpr double ready = 0.065, coming = 0.18, going = 0.16;

bool IsCovered(const Object& object) {
  const auto& all = object.Parent()->Children();
  return std::any_of(all.begin() + static_cast<ptrdiff_t>(object.SiblingIndex()) + 1, all.end(),
                     [](const auto& other) {
                       const auto* popup = other->template Get<Popup>();
                       return popup && popup->IsOpen();
                     });
}
}  // namespace

void Popup::BindBase(Binder& bind) {
  bind.Optional("panel", panel).Value("keep", keep);
  bind.Action("Close", &Popup::Close);
}

void Popup::Show() {
  object().SetAsLastSibling();
  object().SetActive(true);
}

void Popup::Appear() {
  closing = false;
  leaving.Cancel();
  world().Get<Focus>().Set(nullptr);  // the keyboard would lie before it
  auto& group = object().GetOrAdd<CanvasGroup>();
  const bool withScreen = world().Get<SceneChange>().Covers();  // it is a part of what fades in then
  KillTweens(group);
  group.opacity = withScreen ? 1 : hint;
  group.takesInput = true;
  if (panel) {
    KillTweens(panel);
    panel->rect.SetScale(withScreen ? 1 : 0.82f);
  }
  if (withScreen) return;
  TweenTo(group, Property::Opacity, 1, coming).Delay(ready).Ease(Easing::OutCubic);
  if (panel) TweenTo(panel, Property::Scale, 1, 0.32).Delay(ready).Ease(Easing::OutBack);
}

bool Popup::BeginClosing() {
  if (std::exchange(closing, true)) return false;
  StopHandlingBack();
  auto& group = object().GetOrAdd<CanvasGroup>();
  KillTweens(group);
  group.takesInput = false;
  return true;
}

void Popup::Close() {
  if (!BeginClosing()) return;
  for (auto* moving : object().GetAllInChildren<TweenPlayer>()) moving->Pause();  // it fades as one picture
  leaving = After(0, [this] {
    auto& group = *object().Get<CanvasGroup>();
    if (!IsCovered(object())) group.opacity = std::min(group.opacity, 1 - hint);
    leaving = After(ready, [this] { FadeOut(); });
  });
}

// Two blurred screens that fade at once take too long: it goes beneath what has come over it by now.
void Popup::FadeOut() {
  const bool covered = IsCovered(object());
  const double later = covered ? coming : 0, seconds = covered ? going / 2 : going;
  if (panel) TweenTo(panel, Property::Scale, 0.9f, seconds).Delay(later).Ease(Easing::InQuad);
  TweenTo(object().Get<CanvasGroup>(), Property::Opacity, 0, seconds).Delay(later).OnComplete([this] {
    Gone();
  });
}

void Popup::LeaveBehind() {
  if (BeginClosing()) Gone();
}

void Popup::Gone() {
  if (keep) {
    object().SetActive(false);
  } else {
    object().Destroy();
  }
  closed();
}

void Popup::BackPressed() {
  for (const std::string_view name : {"closeButton", "cancelButton", "doneButton"}) {
    Object* part = object().Find(name);
    if (!part || !part->ActiveInHierarchy()) continue;
    auto* button = part->Get<Button>();
    const bool isMissingSomething = button && name == "doneButton" && !button->Interactable();
    if (button && !isMissingSomething) return button->Click();
  }
  Close();
}
