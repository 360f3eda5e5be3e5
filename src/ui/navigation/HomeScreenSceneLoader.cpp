#include "ui/navigation/HomeScreenSceneLoader.h"

#include "app/AppStaticData.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/World.h"

std::string HomeScreenSceneLoader::GetSceneName() {
  const std::string name = RemoteConfigVariablesManager::GetStringVariable("homeScreen");
  return World::Current().scenes.Exists(name) ? name : "HomeScreen";
}

bool HomeScreenSceneLoader::IsAtHome() { return World::Current().scenes.Active() == GetSceneName(); }

void HomeScreenSceneLoader::LoadHomeScreen() { World::Current().scenes.Load(GetSceneName()); }

void HomeScreenSceneLoader::Leave(const std::string& scene) {
  Scenes& scenes = World::Current().scenes;
  scenes.Count() > 1 && scenes.IsLoaded(scene) ? scenes.Unload(scene) : LoadHomeScreen();
}

void HomeScreenSceneLoader::LoadHomeScreenAndOpenRewardsTab(int tab) {
  AppStaticData::Get().rewardsTabIndex = tab;
  LoadHomeScreen();
}
