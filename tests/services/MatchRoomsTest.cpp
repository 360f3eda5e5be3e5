#include "services/MatchRoomsInMemory.h"

#include <gmock/gmock.h>

namespace {

// Two games and a third one that looks on. What they hear stands in `news`: "ada:joined bob:entered ada".
class MatchRoomsTest : public testing::Test, public Referable {
 protected:
  Clock clock;
  RoomsInMemory shared{clock};
  MatchRoomsInMemory ada{shared}, bob{shared}, eve{shared};
  std::string news;

  MatchRoomsTest() {
    clock.DriveByHand(0);
    for (const auto& [name, rooms] : Games()) {
      const auto tell = [this, name = name](const std::string& text) { news += name + ":" + text + " "; };
      rooms->connected.Add([=] { tell("connected"); });
      rooms->joinedRoom.Add([=] { tell("joined"); });
      rooms->joinRoomFailed.Add(
          [=](int code, const std::string&) { tell("failed " + std::to_string(code)); });
      rooms->playerEntered.Add([=](const RoomPlayer& player) { tell("entered " + player.userId); });
      rooms->playerLeft.Add([=](const RoomPlayer& player) {
        tell((player.isInactive ? "dropped " : "left ") + player.userId);
      });
      rooms->playerPropertiesChanged.Add(
          [=](const RoomPlayer&, const Json& changes) { tell(JsonText(changes)); });
      rooms->disconnected.Add([=](DisconnectCause cause) { tell(std::string(NameOf(cause))); });
      rooms->roomListChanged.Add([=](const std::vector<RoomInfo>& list) {
        std::string text = "list";
        for (const RoomInfo& info : list)
          text += (info.removed ? " -" : " +") + info.name + JsonText(info.properties);
        tell(text);
      });
      rooms->Connect({.userId = name, .version = "1"});
    }
    News();
  }
  std::vector<std::pair<std::string, MatchRoomsInMemory*>> Games() {
    return {{"ada", &ada}, {"bob", &bob}, {"eve", &eve}};
  }
  std::string News(double seconds = 0) {
    clock.Advance(seconds);
    for (const auto& [name, rooms] : Games()) rooms->Poll();
    return std::exchange(news, {});
  }
  void Meet() {
    ada.CreateRoom("r", {.playerTtl = 10'000});
    bob.JoinRoom("r");
    News();
  }
};

TEST_F(MatchRoomsTest, LobbyTellsWhichRoomsCanBeJoined) {
  eve.JoinLobby();
  ada.CreateRoom("r",
                 {.properties = {{"C1", 42.0}, {"secret", 1}, {"C0", 7}}, .lobbyProperties = {"C0", "C1"}});
  EXPECT_EQ(News(), R"(ada:joined eve:list eve:list +r{"C0":7,"C1":42.0} )");
  EXPECT_TRUE(ada.IsMaster());
  bob.JoinRoom("r");
  eve.JoinRoom("r");
  eve.CreateRoom("r", {});
  EXPECT_EQ(News(), R"(ada:entered bob bob:joined eve:failed 3 eve:failed 1 eve:list -r{"C0":7,"C1":42.0} )");
  EXPECT_FALSE(bob.IsMaster());
  ada.LeaveRoom();
  EXPECT_EQ(News(), "bob:left ada ");
  EXPECT_TRUE(bob.IsMaster());
  ada.ReconnectAndRejoin();
  ada.RejoinRoom("r");
  ada.JoinRoom("r");  // would host the match no more, though bob's game thinks so
  eve.JoinRoom("gone");
  EXPECT_EQ(News(), "ada:failed 5 ada:failed 2 eve:failed 32758 ");
}

TEST_F(MatchRoomsTest, PropertiesReachTheOtherPlayerAsTheyWereSet) {
  Meet();
  EXPECT_TRUE(ada.SetProperties({{"b", 1.0}, {"a", {{"z", 1}, {"y", true}}}}));
  EXPECT_TRUE(ada.SetProperties({{"b", nullptr}, {"c", 5'000'000'000}}));
  EXPECT_FALSE(eve.SetProperties({{"a", 1}}));
  EXPECT_EQ(News(), R"(bob:{"b":1.0,"a":{"z":1,"y":true}} bob:{"b":null,"c":5000000000} )");
  EXPECT_EQ(JsonText(bob.Room()->players[0].properties), R"({"a":{"z":1,"y":true},"c":5000000000})");
  ada.SetProperties({{"a", std::string(100'000, 'x')}});
  EXPECT_EQ(News(), "");
}

TEST_F(MatchRoomsTest, WhoDropsOutComesBackInTimeAndMissesNothing) {
  Meet();
  ada.LoseConnection(DisconnectCause::ConnectionLost);
  EXPECT_EQ(News(), "ada:ConnectionLost bob:dropped ada ");
  EXPECT_FALSE(ada.SetProperties({{"a", 1}}));
  bob.SetProperties({{"meanwhile", true}});
  bob.ChangeRoom({{"playerTtl", 0}});  // doesn't shut the other one out
  EXPECT_TRUE(ada.ReconnectAndRejoin());
  EXPECT_EQ(News(9), "ada:joined bob:entered ada ");
  EXPECT_TRUE(ada.Room()->players[1].properties["meanwhile"]);

  ada.Disconnect();
  ada.Connect({.userId = "ada", .version = "1"});
  News();
  EXPECT_TRUE(ada.ReconnectAndRejoin());
  EXPECT_FALSE(ada.ReconnectAndRejoin()) << "a second return would be refused";
  EXPECT_EQ(News(), "ada:joined bob:entered ada ");

  ada.Disconnect();
  EXPECT_EQ(News(10), "ada:DisconnectByClientLogic bob:dropped ada bob:left ada ");
  EXPECT_EQ(bob.Room()->players.size(), 1u);
  ada.ReconnectAndRejoin();
  EXPECT_EQ(News(), "ada:failed 5 ");
  bob.Disconnect();
  ada.offline = true;
  ada.Disconnect();
  ada.ReconnectAndRejoin();
  bob.ReconnectAndRejoin();
  EXPECT_EQ(News(),
            "bob:DisconnectByClientLogic ada:DisconnectByClientLogic ada:ConnectionLost bob:failed 32758 ");
}

// Or it would play a turn again that counts already.
TEST_F(MatchRoomsTest, AKilledGameFindsWhatItHadSaidThoughTheLineBreaksOnTheWayBack) {
  Meet();
  bob.SetProperties({{"placed", 3}});
  bob.LoseConnection(DisconnectCause::ConnectionLost);
  MatchRoomsInMemory again(shared);
  for (const bool breaks : {true, false}) {
    again.Connect({.userId = "bob", .version = "1"});
    again.Poll();
    again.RejoinRoom("r");
    breaks ? again.LoseConnection(DisconnectCause::ConnectionLost) : again.Poll();
  }
  EXPECT_EQ(JsonText(again.LocalPlayer()->properties), R"({"placed":3})");
}

// Or the other one would wait for that word, and count as silent.
TEST_F(MatchRoomsTest, WhoComesAndGoesHidesFromNobodyThatTheMatchHasBegun) {
  Meet();
  News(1);
  ASSERT_TRUE(shared.hall.Begin("r", {.decks = {{"ada", {}}, {"bob", {}}}}, clock.UtcNow()));
  bob.LoseConnection(DisconnectCause::ConnectionLost);
  bob.ReconnectAndRejoin();
  bob.Poll();
  News();
  EXPECT_EQ(JsonText(ada.Room()->Find(2)->properties), R"({"gameState":{"battleStartSuccess":true}})");
}

// Whoever looks for an opponent would find the old match there, however often they search.
TEST_F(MatchRoomsTest, NobodyElseComesInOnceAMatchHasBegun) {
  Meet();
  ASSERT_TRUE(shared.hall.Begin("r", {.decks = {{"ada", {}}, {"bob", {}}}}, clock.UtcNow()));
  bob.LeaveRoom();
  News(1);
  eve.JoinLobby();
  eve.JoinRoom("r");
  EXPECT_EQ(News(), "eve:list eve:failed 2 ");
}

TEST_F(MatchRoomsTest, NobodyWaitsForWhoLooksForOthersSince) {
  Meet();
  bob.LoseConnection(DisconnectCause::ConnectionLost);
  bob.Connect({.userId = "bob", .version = "1"});
  News();
  bob.CreateRoom("other", {});
  EXPECT_EQ(News(), "ada:left bob bob:joined ");
}

// Or honest players would be sent away, and meet nobody, in place of those who hold them up.
TEST_F(MatchRoomsTest, WhoeverHoldsAMatchUpLetsOthersMeet) {
  const Json hasReported = {{"gameState", {{"battleStartSuccess", true}}}};
  const auto report = [&](const char* userId) { shared.hall.Report("r", userId, clock.UtcNow()); };
  struct Case {
    const char* what;
    std::string deck;  // bob's
    std::function<void()> happens;
    std::string innocent, culprit;
  };
  const Case cases[] = {
      {"the host only says that she has reported the start", "his", [&] { ada.SetProperties(hasReported); },
       "bob", "ada"},
      {"the guest only says so", "his",
       [&] {
         report("ada");
         bob.SetProperties(hasReported);
       },
       "ada", "bob"},
      {"the host reports it, and is gone", "his",
       [&] {
         report("ada");
         ada.LoseConnection(DisconnectCause::ConnectionLost);
       },
       "bob", "ada"},
      {"the guest shows a deck that nobody is told of", std::string(65'000, 'x'), [] {}, "ada", "bob"},
      {"the guest reports it without a line, and is back in a moment", "his",
       [&] {
         bob.LoseConnection(DisconnectCause::ConnectionLost);
         for (const char* player : {"ada", "bob"}) report(player);
         bob.ReconnectAndRejoin();
         bob.Poll();
       },
       "ada", "nobody"},
  };
  for (const Case& match : cases) {
    ada.CreateRoom("r", {.playerTtl = 10'000, .properties = {{"gameType", "CASUALLOW"}}});
    bob.JoinRoom("r");
    News();
    ada.SetProperties({{"deck", "hers"}});
    bob.SetProperties({{"deck", match.deck}});
    News();
    match.happens();
    News(14);
    for (const auto& [name, rooms] : Games()) {
      rooms->LeaveRoom();
      if (!rooms->IsConnected()) rooms->Connect({.userId = name, .version = "1"});
      if (rooms != &eve) rooms->CreateRoom(name + "'s", {.properties = {{"gameType", "CASUALLOW"}}});
    }
    News();
    eve.JoinLobby();
    const std::string list = News();
    EXPECT_THAT(list, testing::HasSubstr(match.innocent + "'s")) << match.what;
    EXPECT_THAT(list, testing::Not(testing::HasSubstr(match.culprit + "'s"))) << match.what;
    for (const auto& [name, rooms] : Games()) rooms->LeaveRoom();
    News(600);
  }
}

TEST_F(MatchRoomsTest, WhoLeavesWhileEnteringIsNotInside) {
  ada.CreateRoom("r", {});
  ada.LeaveRoom();
  ada.JoinRoom("gone");
  ada.LeaveRoom();
  ada.CreateRoom("s", {});
  EXPECT_EQ(News(), "ada:joined ");
  EXPECT_EQ(ada.Room()->name, "s");
}

TEST_F(MatchRoomsTest, TwoWhoWaitForOthersMeetHoweverTheyGo) {
  for (const auto& [name, rooms] : Games()) rooms->CreateRoom(name + "'s", {});
  News();
  ada.JoinLobby();
  EXPECT_THAT(News(), testing::HasSubstr("+bob's"));
  ada.JoinRoom("bob's");
  bob.JoinRoom("ada's");  // in the same moment
  News();
  for (const MatchRooms* rooms : {&ada, &bob}) {
    EXPECT_EQ(rooms->Room()->name, "bob's");
    EXPECT_EQ(rooms->Room()->players.size(), 2u);
  }
  eve.JoinLobby();
  EXPECT_EQ(News(), "eve:list +eve's{} ") << "nobody waits in the other one any more";
}

TEST_F(MatchRoomsTest, NonsenseChangesNothing) {
  Meet();
  const std::string before = JsonText(ToJson(ada.Room()->players));
  const Json values[] = {nullptr, 1, -1e300, "x", std::string(70'000, 'x'), {1, 2}, {{"maxPlayers", "many"}},
                         true};
  for (const char* connection : {"1", "3", "unknown"})
    for (const char* request : {"create", "join", "rejoin", "options", "properties", "nonsense"})
      for (const char* member : {"name", "options", "properties"})
        for (const Json& value : values)
          if (std::string_view(request) != member || !value.is_null())
            shared.hall.Handle(connection, {{"do", request}, {member, value}}, 0);
  for (const Json& value : values) shared.hall.Handle("1", value, 0);
  bob.SetProperties({{"still", "here"}});
  EXPECT_THAT(News(), testing::HasSubstr(R"(ada:{"still":"here"})"));
  ada.Disconnect();
  ada.ReconnectAndRejoin();
  News();
  bob.SetProperties({{"still", nullptr}});
  News();
  EXPECT_EQ(JsonText(ToJson(ada.Room()->players)), before);
}

}  // namespace
