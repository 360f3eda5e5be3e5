#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/core/Answer.h"
#include "engine/core/Singleton.h"
#include "launch/PublicDataRequest.h"
#include "services/LiveDatabase.h"

class LoadingBar;

// Brings the app from launch to the point where a player can sign in: a list of steps, each reported with the
// analytics event "game_loading_step". Features add steps of their own before `Run`:
//
//   AppInitialiser::Instance()->Insert("load_localisation", {"load_news", 0.16f, "Reading News", &LoadNews});
class AppInitialiser : public Singleton<AppInitialiser> {
 public:
  struct Step {
    std::string name;
    float progress;    // of the loading bar when the step begins
    std::string text;  // localisation key without "LK_"; empty keeps the one before
    std::function<Routine()> run;
  };

  void Awake() override;
  void Insert(const std::string& before, Step step);
  // Runs the steps in order. It may run again after Maintenance or Failed. The loading bar may be null.
  Routine Run(LoadingBar* loadingBar);

  // What stopped the start, and the text for the player.
  PublicDataRequest::Outcome outcome = PublicDataRequest::Outcome::Failed;
  std::string message;

 private:
  std::vector<Step> steps;
  Answer<bool> settingsFetched, textsLoaded;
  Answer<DataSnapshot> deviceAccount;

  void ChooseEnvironment();
  void AskForSettings();
  void AskForTexts();
  Routine FetchPublicData();
  Routine ReadDeviceAccount();
  Routine FetchRemoteSettings();
  Routine LoadTexts();
  void ApplyDeviceOptions();
};
