#include "services/OperatorMatchRooms.h"

#include "services/TestWorld.h"

namespace {

// Two games on one operator.
struct OperatorMatchRoomsTest : testing::Test, TestWorld {
  std::unique_ptr<Services> other;
  std::vector<std::string> heard, customers;

  void SetUp() override {
    other =
        std::make_unique<Services>(*world, Services::Options{.data = folder.path / "other", .host = &host});
    for (Services* game : {services, other.get()}) {
      game->signIn.AsGuest({});
      WaitUntil([&] { return game->signIn.Account() != nullptr; });
      const std::string uid = game->signIn.Account()->uid;
      std::string customer;
      host.Change([&] { customer = host.customers.Enter(uid, host.Now()); });
      customers.push_back(customer);
      game->rooms->Connect({.userId = customer, .version = "1"});
      WaitUntil([&] { return game->rooms->IsConnected(); });
    }
    other->rooms->playerPropertiesChanged.Add(
        [this](const RoomPlayer&, const Json& changes) { heard.push_back(JsonText(changes)); });
    other->rooms->playerLeft.Add(
        [this](const RoomPlayer& player) { heard.push_back(player.isInactive ? "dropped" : "left"); });
    other->rooms->playerEntered.Add([this](const RoomPlayer&) { heard.push_back("entered"); });
  }
  void TearDown() override { other.reset(); }
  void Meet(int playerTtl = 10'000) {
    services->rooms->CreateRoom("r", {.playerTtl = playerTtl});
    Wait(1);
    other->rooms->JoinRoom("r");
    WaitUntil([&] { return other->rooms->Room() && services->rooms->Room()->players.size() == 2; });
  }
  std::vector<std::string> Heard() { return std::exchange(heard, {}); }
};

TEST_F(OperatorMatchRoomsTest, MovesArriveOnceAndInOrderWhateverGetsLost) {
  Meet();
  std::vector<std::string> moves;
  services->network->faults.only = "rooms";
  for (int i = 0; i < 20; ++i) {
    const Json move = {{"z", 42.0}, {"move", i}};
    moves.push_back(JsonText(move));
    if (i % 4 == 0) ++services->network->faults.lostAnswers;
    services->rooms->SetProperties(move);
    world->Step(0.03);
  }
  Wait(10);
  EXPECT_EQ(Heard(), moves);
}

TEST_F(OperatorMatchRoomsTest, NobodyPlaysUnderAnothersName) {
  Meet();
  services->rooms->SetProperties({{"nickname", "SomebodyElse"}});
  Wait(1);
  EXPECT_EQ(Heard(), std::vector<std::string>{R"({"nickname":"Guest"})"});
}

TEST_F(OperatorMatchRoomsTest, WhoeverDropsOutComesBackInTime) {
  Meet();
  DisconnectCause cause = DisconnectCause::None;
  services->rooms->disconnected.Add([&](DisconnectCause why) { cause = why; });
  services->network->faults.offline = true;
  Wait(5);
  EXPECT_EQ(cause, DisconnectCause::ConnectionLost);
  EXPECT_EQ(Heard(), std::vector<std::string>({"dropped"}));
  EXPECT_TRUE(other->rooms->IsMaster());
  services->network->faults.offline = false;
  EXPECT_TRUE(services->rooms->ReconnectAndRejoin());
  Wait(1);
  ASSERT_TRUE(services->rooms->Room());
  EXPECT_EQ(Heard(), std::vector<std::string>({"entered"}));

  services->rooms->Disconnect();
  Wait(11);
  EXPECT_EQ(Heard(), std::vector<std::string>({"dropped", "left"}));
  services->rooms->ReconnectAndRejoin();
  Wait(1);
  EXPECT_FALSE(services->rooms->Room());
}

// Then whoever wants in tries again.
TEST_F(OperatorMatchRoomsTest, AnEntryWithoutAnAnswerEndsTheConnection) {
  DisconnectCause cause = DisconnectCause::None;
  services->rooms->disconnected.Add([&](DisconnectCause why) { cause = why; });
  services->rooms->CreateRoom("r", {.properties = {{"more than a room may have", std::string(3000, 'x')}}});
  Wait(9);
  EXPECT_EQ(cause, DisconnectCause::None);
  Wait(2);
  EXPECT_EQ(cause, DisconnectCause::ServerTimeout);
}

TEST_F(OperatorMatchRoomsTest, AReturnWithoutAnAnswerIsTriedAgainInTime) {
  MatchRooms& rooms = *services->rooms;
  Meet(15'000);
  rooms.disconnected.Add([&](DisconnectCause) { rooms.ReconnectAndRejoin(); });  // as a match does it
  services->network->faults = {.delay = 1000, .only = "rooms"};
  rooms.Disconnect();
  Wait(8);
  services->network->faults = {};
  EXPECT_FALSE(rooms.Room());
  Wait(5);
  EXPECT_TRUE(rooms.Room());
}

TEST_F(OperatorMatchRoomsTest, WhoeverIsBlockedMeanwhileDoesNotComeIn) {
  services->rooms->CreateRoom("r", {});
  Wait(1);
  for (const bool blocked : {true, false}) {
    host.rooms.Avoid(customers[0], customers[1], blocked);
    other->rooms->JoinRoom("r");
    Wait(1);
    EXPECT_EQ(other->rooms->Room() != nullptr, !blocked);
  }
}

}  // namespace
