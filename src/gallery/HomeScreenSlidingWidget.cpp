#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/widgets/Badge.h"

namespace {

// The sum of the badges in a group of buttons. A badge with a word in place of a number counts as one.
class BundleAlertsTogether : public Component {
 public:
  void CheckAlerts() {
    int sum = 0;
    for (const Badge* badge : group->GetAllInChildren<Badge>()) {
      const std::string text = badge->object().Find("label")->Get<Text>()->GetText();
      const int number = std::atoi(text.c_str());
      sum += number > 0 ? number : !text.empty();
    }
    total->Show(sum);
  }
  void Hide() { total->Show(0); }
  void Bind(Binder& bind) override { bind("group", group)("total", total); }

 private:
  Ref<Object> group;
  Ref<Badge> total;
};
Registered<BundleAlertsTogether> bundles;

// Buttons that hide at the side of the screen until they are pulled out.
class HomeScreenSlidingWidget : public Component {
 public:
  void Bind(Binder& bind) override {
    bind("slideButtonContainer", slideButtonContainer)("layoutMask", layoutMask);
    bind("yellowOpenButton", yellowOpenButton)("greenCloseButton", greenCloseButton);
    bind.Action("ToggleSlider", [this](Object&) { Slide(isExtended = !isExtended); });
  }
  void Start() override { Slide(false); }

 private:
  Ref<Object> slideButtonContainer, layoutMask, yellowOpenButton, greenCloseButton;
  bool isExtended = false;

  void Slide(bool out) {
    constexpr double seconds = 0.4;
    const Easing easing = out ? Easing::OutBack : Easing::InBack;
    yellowOpenButton->SetActive(!out);
    greenCloseButton->SetActive(out);
    TweenTo(layoutMask, Property::AnchorMax, Vec2{out ? 0.76f : 0, 1}, seconds).Ease(easing);
    TweenTo(slideButtonContainer, Property::AnchorMax, Vec2{out ? 0.9f : 0.14f, 1}, seconds).Ease(easing);
    auto* alerts = object().Get<BundleAlertsTogether>();
    out ? alerts->Hide() : alerts->CheckAlerts();
  }
};
Registered<HomeScreenSlidingWidget> sliding;

// Another order of the home screen: what stood beside the group moves into it.
class SlidingWidgetABTestSetup : public Component {
 public:
  void Bind(Binder& bind) override {
    bind("group", group)("buttonsToAddInOrder", buttonsToAddInOrder);
    bind.Action("SetupHomescreenButtonsForABTest", [this](Object&) {
      for (const auto& button : buttonsToAddInOrder) button->SetParent(*group);
    });
  }

 private:
  Ref<Object> group;
  std::vector<Ref<Object>> buttonsToAddInOrder;
};
Registered<SlidingWidgetABTestSetup> otherOrder;

}  // namespace
