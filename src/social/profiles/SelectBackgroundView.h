#pragma once
#include "social/profiles/ChoicePicker.h"

class SingleSelectPopup;
class Toggle;

// Where players choose what lies behind their home screen: one scenery, or several that take turns.
class SelectBackgroundView : public ChoicePicker {
 public:
  SelectBackgroundView();
  static SelectBackgroundView& Open();

  void Bind(Binder& bind) override;
  void Opened() override;

 protected:
  Answer<std::vector<std::string>> Everybodys() override;
  void ShowPicture(const Choice& choice, TarvoRawImage& picture) override;
  ChoiceView::Mark MarkOf(const Choice& choice) const override;
  void Choose(ChoiceView& pressed) override;

 private:
  Ref<TarvoRawImage> bgImage, bgImageBefore;
  Ref<Toggle> rotateBackgroundsToggle;
  Ref<Button> frequencyButton;
  Ref<Text> frequencyLabel;
  std::string shown;

  void ShowCurrent();
  void ShowFrequency();
  void RotateBackgroundsTogglePressed();
  void FrequencyPressed();
};
