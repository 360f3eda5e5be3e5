#include "ui/popups/SingleSelectPopup.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Backdrop.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "ui/effects/TextGradientHook.h"

namespace {
Registered<SingleSelectPopup> registered;
}

void SingleSelectPopup::Bind(Binder& bind) {
  bind("options", options).Optional("titleLabel", titleLabel);
  bind.Action("DoneButtonPressed", &SingleSelectPopup::DoneButtonPressed);
}

void SingleSelectPopup::Awake() { CollectOptions(); }

void SingleSelectPopup::Opened() {
  selectedIndex = CheckCurrentSelection();
  UpdateButtonSelectedStatus();
}

void SingleSelectPopup::DoneButtonPressed() {
  if (!panel) return Close();
  if (!BeginClosing()) return;
  auto* dimmer = object().Get<Backdrop>();
  const float opacity = dimmer ? dimmer->color.a : 0, blur = dimmer ? dimmer->blur : 0;
  if (dimmer) {
    TweenTo(dimmer, Property::Opacity, 0, 0.2);
    TweenTo(dimmer, &Backdrop::blur, 0, 0.2);
  }
  KillTweens(panel);
  TweenTo(panel, Property::Scale, 0, 0.5).Ease(Easing::InBack).OnComplete([this, opacity, blur] {
    Gone();
    if (auto* layer = object().Get<Backdrop>()) {  // for the next showing
      layer->color.a = opacity;
      layer->blur = blur;
    }
  });
}

void SingleSelectPopup::SetTitle(const std::string& title) {
  if (titleLabel) titleLabel->SetText(title);
}

void SingleSelectPopup::SetOptions(const std::vector<std::string>& labels) {
  options->DestroyChildren();
  for (const std::string& label : labels) {
    Object& option = Templates::Create("Parts/PopupOption", *options);
    option.Find("label")->Get<Text>()->SetText(label);
  }
  CollectOptions();
  UpdateButtonSelectedStatus();
}

void SingleSelectPopup::CollectOptions() {
  buttonsList.clear();
  for (auto& option : options->Children()) {
    auto* button = option->Destroyed() ? nullptr : option->Get<Button>();
    if (!button) continue;
    const int index = static_cast<int>(buttonsList.size());
    buttonsList.push_back(button);
    button->clicked.Add(this, [this, index] {
      OptionPressed(index);
      optionPressed(index);
    });
  }
}

void SingleSelectPopup::OptionPressed(int index) {
  selectedIndex = index;
  UpdateButtonSelectedStatus();
}

void SingleSelectPopup::UpdateButtonSelectedStatus() {
  const std::vector<int> selection = Selection();
  for (int i = 0; i < static_cast<int>(buttonsList.size()); ++i) {
    ShowOption(i, std::find(selection.begin(), selection.end(), i) != selection.end());
  }
}

void SingleSelectPopup::ShowOption(int index, bool selected) {
  if (index < 0 || index >= static_cast<int>(buttonsList.size()) || !buttonsList[index]) return;
  Object& option = buttonsList[index]->object();
  if (auto* frame = option.Get<Image>()) {
    frame->SetSprite(selected ? "BlueprintSlideView/Selected Container State"
                              : "BlueprintSlideView/Unselected Container State");
  }
  if (auto* hook = option.GetInChildren<TextGradientHook>()) hook->SetGradient(selected ? 1 : 0);
  if (Object* circle = option.Find("SelectedCircle")) {
    circle->Get<Image>()->SetSprite(selected ? "Filtering/SelectedCircle" : "Filtering/UnselectedCircle");
  }
}
