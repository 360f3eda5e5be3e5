#pragma once
#include <cstdint>
#include <string>

#include "engine/data/Json.h"
#include "engine/data/OrderedMap.h"

// What the player has seen and done: the node "prefs/<uid>", written through PrefsHelper.
struct FirebasePrefs {
  using Flags = OrderedMap<std::string, bool>;

  bool onboardingComplete = false;
  int onboardingStep = 0;
  bool tutorialGameComplete = false;
  bool getStartedComplete = false;
  bool beginnerObjectivesRewardUnclaimed = false;
  int gamesNeededForVantor = 0;
  Flags get_started;
  Flags tutorial;
  Flags deck_building_tutorials;
  Flags card_tutorials;

  int64_t levelupOfferTimestamp = 0;  // -1 earned but not shown yet, 0 none, else its end in epoch seconds
  std::string levelUpPopupShown;      // the rank it was last shown for
  OrderedMap<std::string, Json> leagueOnboarding;

  struct ReviewedApp {
    bool reviewedAppStatus = false;
    int thresholdForPrompt = 5;
    int64_t nextAppReviewDate = 0;  // epoch seconds
    template <class V>
    void Members(V&& v) {
      v("reviewedAppStatus", reviewedAppStatus);
      v("thresholdForPrompt", thresholdForPrompt);
      v("nextAppReviewDate", nextAppReviewDate);
    }
  } reviewedApp;

  template <class V>
  void Members(V&& v) {
    v("onboardingComplete", onboardingComplete);
    v("onboardingStep", onboardingStep);
    v("tutorialGameComplete", tutorialGameComplete);
    v("getStartedComplete", getStartedComplete);
    v("beginnerObjectivesRewardUnclaimed", beginnerObjectivesRewardUnclaimed);
    v("gamesNeededForVantor", gamesNeededForVantor);
    v("get_started", get_started);
    v("tutorial", tutorial);
    v("deck_building_tutorials", deck_building_tutorials);
    v("card_tutorials", card_tutorials);
    v("levelupOfferTimestamp", levelupOfferTimestamp);
    v("levelUpPopupShown", levelUpPopupShown);
    v("leagueOnboarding", leagueOnboarding);
    v("reviewedApp", reviewedApp);
  }
};
