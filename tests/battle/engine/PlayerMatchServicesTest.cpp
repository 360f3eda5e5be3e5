#include "battle/engine/match/PlayerMatchServices.h"

#include "account/TestGame.h"
#include "app/TestBackend.h"

namespace {

TEST(PlayerMatchServices, AskAndTellTheOperator) {
  TestHost host;
  const TemporaryFolder device;
  TestGame game(host, device.path);
  ASSERT_EQ(game.SignInAsGuest(), SignInState::COMPLETED);
  const std::string me = Customer::Instance()->custId;
  host.host.store.Run("INSERT INTO battle (id, host, guest) VALUES ('m', ?, '7')", me);

  PlayerMatchServices services;
  EXPECT_EQ(services.CustomerId(), me);
  services.Counts().gameWins = 3;
  services.CountsChanged();
  EXPECT_EQ(Customer::Instance()->gameWins, 3);

  EXPECT_FALSE(PlayerMatchServices::LostMatch());
  LiveMatchRecord record{.gameID = "m"};
  record.playerData.custId = me;
  services.KeepMatch(ToJson(record));
  ASSERT_TRUE(PlayerMatchServices::LostMatch());
  EXPECT_EQ(PlayerMatchServices::LostMatch()->gameID, "m");
  services.KeepMatch(nullptr);
  EXPECT_FALSE(PlayerMatchServices::LostMatch());

  std::string answers;
  const auto status = [&](const BattleStatusResponse* answer) {
    answers += answer ? answer->status + " " : "none ";
  };
  services.CheckBattleStatus("m", status);
  game.Until([&] { return !answers.empty(); });
  services.AbortBattle("m", {{"reason", "test"}},
                       [&](bool done, int) { answers += done ? "aborted " : "refused "; });
  game.Until([&] { return answers.ends_with("ed "); });
  services.CheckBattleStatus("m", status);
  game.Until([&] { return answers.ends_with("VOID "); });
  EXPECT_EQ(answers, "STARTED aborted VOID ");

  services.WriteDiagnostics("gameLog/disconnect/1-0/m/" + me + "/photon/me", "gone");
  services.CountDiagnostics("photon_errors/1-0/ConnectionLost");
  game.Until([&] { return !host.Read("photon_errors/1-0/ConnectionLost").is_null(); });
  EXPECT_EQ(host.Read("photon_errors/1-0/ConnectionLost"), 1);
  EXPECT_EQ(host.Read("gameLog/disconnect/1-0/m/" + me + "/photon/me"), "gone");

  RecordingOverlay overlay;
  Backend::Current().overlay = &overlay;
  game.services.network->faults.offline = true;
  bool isTold = false;
  services.AskHowItStands("m", status);
  EXPECT_TRUE(game.Until(
      [&] {
        isTold |= !overlay.waiting.empty();
        return answers.ends_with("none ");
      },
      2));
  EXPECT_FALSE(isTold) << "a match is on";
}

}  // namespace
