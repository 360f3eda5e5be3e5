#pragma once
#include <string>

// The one way home, to whichever home screen the remote settings name.
class HomeScreenSceneLoader {
 public:
  static std::string GetSceneName();
  static void LoadHomeScreen();
  static void LoadHomeScreenAndOpenRewardsTab(int tab);
};
