#include <gtest/gtest.h>

#include "cards/model/RWCardModel.h"
#include "store/packs/OpenPackCardTutorialController.h"
#include "store/packs/PackExperienceBar.h"

TEST(PackExperienceBar, FollowsTheLevel) {
  PackExperienceBar bar(150, 50, 200);  // a percent is worth 1, the level began at 100
  EXPECT_FLOAT_EQ(bar.Fill(), 0.5f);
  bar.Gain(20);
  EXPECT_FLOAT_EQ(bar.Fill(), 0.7f);
  bar.Gain(500);
  EXPECT_FLOAT_EQ(bar.Fill(), 1);
  EXPECT_EQ(bar.Total(), 670);

  EXPECT_FLOAT_EQ(PackExperienceBar(0, 0, 0).Fill(), 0);  // a profile that hasn't arrived
  PackExperienceBar full(100, 100, 100);
  full.Gain(5);
  EXPECT_FLOAT_EQ(full.Fill(), 1);
}

TEST(CardTutorial, ExplainsWhatIsNewToThePlayer) {
  std::set<std::string> shown;
  const auto tutorialFor = [&](const RWCardModel& card, int copies = 1) {
    return OpenPackCardTutorialController::TutorialFor(
        card, copies, [&](const std::string& key) { return shown.contains(key); });
  };
  RWCardModel plain;
  RWCardModel legendary;
  legendary.rarity = 3;
  legendary.componentFormulaID = "7";
  RWCardModel locking;
  locking.SetAbilityString(R"([{"effect": 5, "trigger": 4}])");

  EXPECT_EQ(tutorialFor(legendary), "legendary");
  shown = {"legendary"};
  EXPECT_EQ(tutorialFor(legendary), "fusion");
  EXPECT_EQ(tutorialFor(plain), "");
  EXPECT_EQ(tutorialFor(locking), "");  // abilities wait for the first duplicate
  EXPECT_EQ(tutorialFor(locking, 2), "duplicate");
  shown.insert("duplicate");
  EXPECT_EQ(tutorialFor(locking), "lock");
  shown.insert("lock");
  EXPECT_EQ(tutorialFor(locking), "start");
}
