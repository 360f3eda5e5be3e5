#include "account/TestGame.h"
#include "battle/engine/records/GameStaticData.h"
#include "services/LocalNetwork.h"

namespace {

// Another player's game, as far as it watches this one.
struct Watcher {
  Clock& clock;
  TemporaryFolder folder;
  LocalNetwork network;
  SignIn signIn{network, clock, folder.path / "account.json"};
  LiveDatabase database{network, signIn, clock};
  Json profile;

  Watcher(TestGame& game, TestHost& host) : clock(game.world.clock), network(clock, &host.host) {
    std::filesystem::create_directories(folder.path);
    signIn.AsGuest({});
    game.Until([this] {
      Poll();
      return signIn.Account() != nullptr;
    });
    database.Reference("cust_profiles/" + game.Player().custId)
        .On(DataEvent::Value, nullptr, [this](const DataSnapshot& snapshot) { profile = snapshot.value; });
  }
  void Poll() {
    network.Poll();
    database.Poll();
  }
};

struct PresenceTest : testing::Test {
  TestHost host;
  TemporaryFolder phone;
  TestGame game{host, phone.path};
  Watcher watcher{(game.SignInAsGuest(), game), host};

  // What the other player sees before long.
  bool Sees(OnlineStatus status, const std::string& activeGame = "") {
    return game.Until(
        [&] {
          watcher.Poll();
          return ValueOr(watcher.profile, "onlineV2", -1) == static_cast<int>(status) &&
                 ValueOr(watcher.profile, "activeGame", "") == activeGame;
        },
        5);
  }
};

TEST_F(PresenceTest, OthersSeeWhatThePlayerDoes) {
  EXPECT_TRUE(Sees(OnlineStatus::Online));
  game.manager.SetOnlineStatus(OnlineStatus::Busy);
  game.world.paused(true);
  game.manager.SetOnlineStatus(OnlineStatus::Online);  // a friend no longer waits for an answer
  game.Until([] { return false; }, 1);
  EXPECT_TRUE(Sees(OnlineStatus::Busy));
  game.world.paused(false);
  EXPECT_TRUE(Sees(OnlineStatus::Online));

  game.manager.SetGameActive("match-7");
  game.manager.SetOnlineStatus(OnlineStatus::Online);
  EXPECT_TRUE(Sees(OnlineStatus::Busy, "match-7"));
  game.manager.SetGameInactive();
  game.services.preferences.SetInt(game.Player().custId + "_online_status", 3);
  game.manager.SetOnlineStatus(OnlineStatus::Online);
  EXPECT_TRUE(Sees(OnlineStatus::DoNotDisturb));
}

TEST_F(PresenceTest, ALostGameGoesOfflineAndComesBack) {
  game.manager.SetGameActive("match-7");
  EXPECT_TRUE(Sees(OnlineStatus::Online, "match-7"));
  game.services.network->faults.offline = true;
  EXPECT_TRUE(Sees(OnlineStatus::Offline));
  game.services.network->faults.offline = false;
  game.Until([] { return false; }, 30);
  EXPECT_TRUE(Sees(OnlineStatus::Online));
  game.world.Quit();
  EXPECT_TRUE(Sees(OnlineStatus::Offline));
}

TEST_F(PresenceTest, NobodyIsFreeWhoChoosesADeckOnAnotherDevice) {
  game.manager.SetOnlineStatus(OnlineStatus::Busy);
  ASSERT_TRUE(Sees(OnlineStatus::Busy));
  for (const bool choosesHere : {true, false}) {
    if (choosesHere) GameStaticData::gameConfig = std::make_shared<GameConfig>();
    host.host.Change([&] {  // the other device comes home
      host.host.database.Write(DataPath("cust_profiles/" + game.Player().custId + "/onlineV2"), 1, host.now);
    });
    ASSERT_TRUE(Sees(OnlineStatus::Online));
    game.Until([] { return false; }, 1);
    EXPECT_TRUE(Sees(choosesHere ? OnlineStatus::Busy : OnlineStatus::Online));
    GameStaticData::ClearData();
  }
}

TEST_F(PresenceTest, RemindersWaitWhileTheGameIsAway) {
  const auto dates = [&] {
    std::vector<int64_t> days;
    for (const auto& reminder : game.services.notifications.Scheduled())
      days.push_back((reminder.time - game.world.clock.UtcNow()) / (24 * 3600 * 1000));
    return days;
  };
  game.services.notifications.Ask();
  game.world.paused(true);
  EXPECT_THAT(dates(), testing::UnorderedElementsAre(1, 7));
  game.world.clock.Advance(2 * 24 * 3600);
  game.world.paused(false);
  EXPECT_THAT(dates(), testing::IsEmpty());
  game.world.paused(true);
  EXPECT_THAT(dates(), testing::UnorderedElementsAre(3, 7));
}

TEST(Reminders, EndWithAFreshStart) {
  TestHost host;
  const TemporaryFolder phone;
  {
    TestGame game{host, phone.path};
    game.SignInAsGuest();
    game.world.paused(true);
    EXPECT_FALSE(game.services.notifications.Scheduled().empty());
  }
  const TestGame game{host, phone.path};
  EXPECT_TRUE(game.services.notifications.Scheduled().empty());
}

}  // namespace
