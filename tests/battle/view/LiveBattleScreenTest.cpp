#include "battle/engine/LiveDevices.h"
#include "battle/view/UIController.h"
#include "collection/PlayerWorld.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Templates.h"

namespace {

TEST(LiveBattleScreen, TakesAMatchUpWhereItStood) {
  LiveMatchRecord record;
  {
    const TestCatalogue catalogue = TestCatalogue::FromContent();
    LiveMatch match(catalogue, 4);
    match.Begin();
    while (match.host.match->roundNumber < 2 || !match.host.match->DragEnabled()) match.Frame();
    record = FromJson<LiveMatchRecord>(match.host.kept);
    record.opponentData.turnData.erase("2-0");  // his cards of this turn are still to come
  }
  PlayerWorld test;
  World& world = *test.world;
  MatchRooms& rooms = *test.services->rooms;
  rooms.Connect({.userId = "100", .version = "1"});
  test.WaitUntil([&] { return rooms.IsConnected(); });
  rooms.CreateRoom("room", {});
  test.WaitUntil([&] { return rooms.Room(); });

  record.Restore();
  Templates::InstallScenes(world);
  world.scenes.Load("GameScene");
  test.Wait(4);
  auto* screen = world.Root().GetInChildren<UIController>();
  ASSERT_TRUE(screen);
  const GameMaster& match = *screen->gameMaster;
  EXPECT_EQ(match.roundNumber, 2);
  EXPECT_TRUE(world.Find("waitingForOpponent")->ActiveInHierarchy());  // who hasn't come back
  const GameCards hand = match.myPlayerValues.CardsInHand();
  EXPECT_EQ(hand.size(), 5u);
  std::set<float> places;
  for (const GameCard* card : hand)
    places.insert(screen->cards->ViewOf(*card)->object().rect.WorldRect().Center().x);
  EXPECT_EQ(places.size(), hand.size()) << "side by side";

  // While cards are counted, a touch hurries; but not the time that there is to come back.
  screen->gameMaster->gameState = MatchState::GameState::RESOLVING_CARDS;
  for (const double pace : {3, 1}) {
    world.Get<Screen>().pressed(Pointer{});
    test.Wait(0.1);
    EXPECT_EQ(world.clock.scale, pace);
    rooms.Disconnect();
  }
  screen->gameMaster->LeaveGameButtonPressed();
  test.Wait(1);
  EXPECT_FALSE(GameStaticData::gameOutcome->gameWon);
}

}  // namespace
