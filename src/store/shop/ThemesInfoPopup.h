#pragma once
#include "ui/popups/Popup.h"

class Image;
class Localised;

// Offers to explain in three pictures what a theme is.
class ThemesInfoPopup : public Popup {
 public:
  static void Open();
  void Bind(Binder& bind) override;

 private:
  Ref<Object> popupOne, popupTwo;  // the question, the pictures
  Ref<Image> picture;
  Ref<Localised> textLabel, nextButtonLabel;
  size_t index = 0;
  void ShowInfoPopup();
  void DoNotShowInfoPopup();
  void ShowPage();
  void NextButtonPressed();
};
