#include "account/TestGame.h"
#include "matches/events/EventRequests.h"
#include "matches/events/EventRewardsController.h"

namespace {

TEST(EventProgressTest, FindsThePlayersPlaceAmongTheRewards) {
  std::vector<LeagueTierDetail> tiers(3);
  for (size_t i = 0; i < 3; ++i) tiers[i].thresholdScore = std::array{100, 300, 600}[i];
  const auto fills = [&](int64_t score) {
    const EventProgress progress = EventProgress::Of(tiers, score);
    return fmt::format("{}-{}{} {:.2f} {:.2f} {:.2f}", progress.previousLevel, progress.nextLevel,
                       progress.atFinalLevel ? "!" : "", progress.FillAfter(100), progress.FillAfter(300),
                       progress.FillAfter(600));
  };
  EXPECT_EQ(fills(50), "0-100 0.00 0.00 0.00");
  EXPECT_EQ(fills(350), "300-600 1.00 0.17 0.00");
  EXPECT_EQ(fills(600), "600-0! 1.00 1.00 1.00");
  EXPECT_EQ(EventProgress::Of({}, 5).FillAfter(0), 0);
}

struct EventRequestTest : testing::Test {
  TestHost host;
  TemporaryFolder folder;
  TestGame game{host, folder.path};

  EventRequestTest() { game.SignInAsGuest(); }
  std::optional<LeagueStatusDetail> Event() {
    const auto sent = Send<GetEventDetailsRequest>();
    EXPECT_TRUE(game.Until([&] { return sent.Ready(); }));
    return sent.Value()->eventResponse;
  }
};

TEST_F(EventRequestTest, AnEventIsAnnouncedThenRuns) {
  const Season season = host.host.seasons.At(Channel::Event, host.now);
  host.now = season.end + 1000;
  const auto announced = Event();
  ASSERT_TRUE(announced);
  EXPECT_FALSE(announced->rules);
  EXPECT_EQ(announced->startDate, season.next / 1000);
  host.now = season.next + 1000;
  EXPECT_TRUE(Event()->rules);
}

}  // namespace
