#pragma once
#include <cstdint>
#include <string>

// Changes single values of the player's preferences, in memory and in the live database. Without a player,
// and for an empty key, nothing happens.
class PrefsHelper {
 public:
  static bool CheckTutorial(const std::string& task);  // of the get-started tasks
  static void SetGetStartedTaskComplete(const std::string& task);
  static void SetGetStartedComplete();

  static void SetTutorialComplete(const std::string& tutorial, bool complete);
  static void SetTutorialGameComplete();
  static bool DeckBuildingTutorialShown(const std::string& tutorial);
  static void SetDeckBuildingTutorialShown(const std::string& tutorial);
  static bool CardTutorialShown(const std::string& tutorial);
  static void SetCardTutorialShown(const std::string& tutorial);

  static void SetOnboardingStep(int step);
  static void SetOnboardingComplete();

  static void SetLevelUpOfferEndTime(int64_t epochSeconds);  // 0 once it was bought
  static void SetLevelUpPopupRankShown(const std::string& rank);

  // After a no, the next prompt is planned.
  static void SetReviewedAppStatus(bool reviewed);
};
