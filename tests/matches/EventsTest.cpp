#include "account/TestGame.h"
#include "matches/events/EventRequests.h"

namespace {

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
