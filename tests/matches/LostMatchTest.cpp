#include "matches/LostMatch.h"

#include "account/TestGame.h"
#include "battle/engine/match/PlayerMatchServices.h"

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

}  // namespace
