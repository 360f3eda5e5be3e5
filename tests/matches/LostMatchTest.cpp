#include "matches/LostMatch.h"

#include "account/TestGame.h"
#include "battle/engine/match/PlayerMatchServices.h"
#include "matches/OtherPlayer.h"

namespace {

TEST(LostMatch, OnlyAClearAnswerEndsIt) {
  TestHost host;
  TemporaryFolder folder;
  TestGame game{host, folder.path};
  game.SignInAsGuest();
  const std::string player = game.Player().custId;
  host.host.Change([&] {
    host.host.matches.Start(player, "match", {{"tutorial", true}}, "en_GB", host.now);
  });
  LiveMatchRecord record{.gameID = "match", .host = true};
  record.playerData.custId = player;
  PlayerMatchServices().KeepMatch(ToJson(record));

  const auto takeUp = [&] {
    bool isTakenUp = false;
    const RoutineHandle running = game.manager.StartRoutine(LostMatch::TakeUp(isTakenUp));
    game.Until([&] { return !running.Running(); });
    game.Until([] { return false; }, 2);
    return isTakenUp;
  };
  game.services.network->faults = {.answer = "<html>Busy</html>", .only = "battle/status"};
  EXPECT_FALSE(takeUp());
  EXPECT_TRUE(PlayerMatchServices::LostMatch());
  EXPECT_NE(host.host.matches.Find(player, "match").status, "VOID");

  game.services.network->faults = {};
  EXPECT_FALSE(takeUp());  // there is no such room any more
  EXPECT_FALSE(PlayerMatchServices::LostMatch());
  EXPECT_EQ(host.host.matches.Find(player, "match").status, "VOID");
}

TEST(LostMatch, ATunnelOnTheWayBackCostsNobodyTheirPlace) {
  TestHost host;
  TemporaryFolder folder;
  {
    TestGame killed{host, folder.path};
    killed.SignInAsGuest();
    MatchRooms& rooms = *killed.services.rooms;
    ASSERT_TRUE(killed.Until([&] { return rooms.IsConnected(); }));
    rooms.CreateRoom("match", {.playerTtl = 15'000, .emptyRoomTtl = 15'000});
    ASSERT_TRUE(killed.Until([&] { return rooms.Room() != nullptr; }));
    const auto other = OtherPlayer(host, killed, folder.path / "other");
    other->rooms->JoinRoom("match");
    ASSERT_TRUE(killed.Until([&] { return other->rooms->Room() != nullptr; }));
    LiveMatchRecord record{.gameID = "match", .host = true};
    record.playerData.custId = killed.Player().custId;
    PlayerMatchServices().KeepMatch(ToJson(record));
  }
  TestGame game{host, folder.path};
  game.EnterGame();
  bool isTakenUp = false;
  const RoutineHandle running = game.manager.StartRoutine(LostMatch::TakeUp(isTakenUp));
  game.services.network->faults.offline = true;
  game.Until([] { return false; }, 9);
  game.services.network->faults = {};
  game.Until([&] { return !running.Running(); }, 3);
  EXPECT_TRUE(isTakenUp);
  GameStaticData::ClearData();
}

}  // namespace
