#pragma once
#include "ui/popups/Popup.h"

class Image;
class Localised;
struct HomeUnlock;

// The small feast when something of the game opens.
class FeatureUnlockedPopup : public Popup {
 public:
  static void Open(const HomeUnlock& unlock);

  void Bind(Binder& bind) override;

 private:
  Ref<Localised> titleLabel, joyLabel;
  Ref<Image> picture;
  const HomeUnlock* unlock = nullptr;
  void EnterPressed();
};
