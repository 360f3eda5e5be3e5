#pragma once
#include "ui/popups/Popup.h"

class Image;
class Localised;

// Explains in three pictures what a theme is.
class ThemesInfoPopup : public Popup {
 public:
  static void Open();
  void Bind(Binder& bind) override;
  void Opened() override { ShowPage(); }

 private:
  Ref<Image> picture;
  Ref<Localised> textLabel, nextButtonLabel;
  size_t index = 0;
  void ShowPage();
  void NextButtonPressed();
};
