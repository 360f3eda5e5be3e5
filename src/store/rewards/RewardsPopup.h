#pragma once
#include "engine/core/Answer.h"
#include "ui/navigation/BottomTabBarController.h"
#include "ui/popups/Popup.h"

class Countdown;
class Image;

// All that players get for coming: the wheel, the days and the levels. It lies over the home screen.
class RewardsPopup : public Popup, public BottomTabBarDelegate {
 public:
  enum Tab { Wheel, Daily, Levels };

  RewardsPopup() { comesBack = true; }
  // Without a tab at the levels after a new one, else at the wheel.
  static void Open(int tab = -1);
  // Home opens it again after the packs that are on their way. Elsewhere, as in the shop, the player goes on
  // there.
  static void OpenAfterPacks(Tab tab);
  // On tabs such as its own, which the wheel's screen has, too.
  static void ShowWhatWaits(BottomTabBarController& tabs);

  void BottomTabBarButtonPressed(int tab) override;
  void Bind(Binder& bind) override;
  void Awake() override;
  void Opened() override;

 private:
  Ref<BottomTabBarController> tabBar;
  Ref<Object> wheelView, dailyView, levelsView, spinButton, waiting, spinner, retryButton;
  Ref<Countdown> countdown;
  Ref<Image> wheelImage;
  Answer<bool> loaded;
  void Load();
  void Refresh();
};
