#pragma once
#include "cards/filters/FilterViewController.h"
#include "ui/popups/Popup.h"

class RangeSlider;
class Text;
class TextField;

// Chooses a range of power or energy, by dragging or by typing. The greatest value means "and more".
class PowerEnergyFilterPopup : public Popup {
 public:
  void Edit(FilterViewController& panel);
  void Bind(Binder& bind) override;

 private:
  static constexpr int unlimited = 1000;
  Ref<FilterViewController> filterController;
  Ref<Text> title;
  Ref<RangeSlider> slider;
  Ref<TextField> minInputField, maxInputField;
  int greatest = 0;
  bool following = false;  // the fields are being brought in line with the slider

  void RangeUpdated();
  void InputFieldChanged();
  void Reset();
  void DoneButtonPressed();
};
