#pragma once
#include <string>

// The one way home, to whichever home screen the remote settings name.
class HomeScreenSceneLoader {
 public:
  static std::string GetSceneName();
  static bool IsAtHome();
  static void LoadHomeScreen();
  static void Leave(const std::string& scene);  // to the one below it, else home
  static void LoadHomeScreenAndOpenRewardsTab(int tab);
};
