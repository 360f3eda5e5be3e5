#include "account/TestGame.h"
#include "matches/events/EventRequests.h"
#include "ui/GameScreenTest.h"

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

TEST_F(GameScreenTest, TheNextEventsRuleWaitsUntilTheDecksAreClosed) {
  const Season event = host.seasons.At(Channel::Event, host.Now());
  world->clock.DriveByHand(event.next + 1000);
  Open("EventsScene");
  Press("doneButton");
  world->scenes.Load("DecksScene", SceneMode::Add);
  world->clock.DriveByHand(host.seasons.At(Channel::Event, event.next).next + 1000);
  Wait(15);
  EXPECT_FALSE(world->Find("EventInfoPoup"));
}

}  // namespace
