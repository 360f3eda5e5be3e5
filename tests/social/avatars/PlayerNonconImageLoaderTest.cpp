#include "social/avatars/PlayerNonconImageLoader.h"

#include "collection/PlayerWorld.h"
#include "services/Services.h"
#include "ui/images/TarvoRawImage.h"

using namespace PlayerNonconImageLoader;

namespace {

struct HomeBackground : testing::Test, PlayerWorld {
  std::string Shown() {
    LoadBackgroundImage(world->Root().AddChild("background").Add<TarvoRawImage>());
    return GetHomeScreenBackgroundKey();
  }
  void Choose(const std::string& key) {
    Services::Current().preferences.SetText(player->custId + "_homeBackgroundKey", key);
  }
  void KeepOnly(const std::vector<std::string>& keys) {
    for (const std::string& key : keys) AddToListOfRotatingBackgrounds(key);
    for (const std::string& key : GetSelectedRotatingBackgrounds())
      if (std::ranges::count(keys, key) == 0) RemoveFromListOfRotatingBackgrounds(key);
  }
};

TEST_F(HomeBackground, MovesOnThroughTheListWhenItsTimeIsOver) {
  EXPECT_EQ(Shown(), "brandedHomeScreenBackground");
  KeepOnly({"3", "7"});
  Choose("7");
  EXPECT_EQ(Shown(), "7");
  SetBackgroundRotationFrequency(-1);
  EXPECT_EQ(Shown(), "3");
  Choose("bg_elsewhere");
  EXPECT_EQ(Shown(), "7") << "counts as the first";
}

TEST_F(HomeBackground, OneIsChosenOrSeveralTakeTurns) {
  using Keys = std::vector<std::string>;
  namespace Loader = PlayerNonconImageLoader;
  Shown();
  SetRotatesBackgrounds(false);
  Loader::Choose("4");
  EXPECT_EQ(Shown(), "4");
  EXPECT_TRUE(IsChosen("4") && !IsChosen("5"));
  SetRotatesBackgrounds(true);
  EXPECT_EQ(GetSelectedRotatingBackgrounds(), Keys{"4"});
  Loader::Choose("4");
  EXPECT_EQ(GetSelectedRotatingBackgrounds(), Keys{"4"}) << "the last one stays";
  Loader::Choose("6");
  EXPECT_EQ(Shown(), "6");
  EXPECT_EQ(GetSelectedRotatingBackgrounds(), (Keys{"4", "6"}));
  Loader::Choose("6");
  EXPECT_EQ(Shown(), "4") << "what was taken out isn't shown any more";
  SetRotatesBackgrounds(false);
  EXPECT_EQ(Shown(), "4");
  EXPECT_TRUE(GetSelectedRotatingBackgrounds().empty());
}

TEST_F(HomeBackground, MovesOnAfterTheClockWasAYearAhead) {
  Shown();
  KeepOnly({"3", "7"});
  Choose("7");
  const int64_t now = world->clock.UtcNow();
  world->clock.DriveByHand(now + 365 * 86'400'000LL);
  EXPECT_EQ(Shown(), "3");
  world->clock.DriveByHand(now);
  EXPECT_EQ(Shown(), "7");
  EXPECT_EQ(Shown(), "7") << "for a day";
}

TEST_F(HomeBackground, TheListKeepsItsLastEntry) {
  Shown();
  KeepOnly({"4"});
  RemoveFromListOfRotatingBackgrounds("4");
  EXPECT_EQ(GetSelectedRotatingBackgrounds(), std::vector<std::string>{"4"});
  EXPECT_EQ(FindNextBackgroundAfterRemoving("2"), "4");
}

}  // namespace
