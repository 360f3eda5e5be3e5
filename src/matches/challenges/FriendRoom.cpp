#include "matches/challenges/FriendRoom.h"

#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/core/World.h"
#include "services/Services.h"

namespace {

constexpr double longestWait = 10;

struct Failure : Referable {
  std::string message;
};

}  // namespace

MatchRooms& FriendRoom::Rooms() { return *Services::Current().rooms; }

Routine FriendRoom::Create(std::string name, std::string& problem) {
  return Enter(std::move(name), true, problem);
}
Routine FriendRoom::Join(std::string name, std::string& problem) {
  return Enter(std::move(name), false, problem);
}

Routine FriendRoom::Enter(std::string name, bool create, std::string& problem) {
  MatchRooms& rooms = Rooms();
  const double end = World::Current().clock.time + longestWait;
  const auto isLate = [end] { return World::Current().clock.time >= end; };
  problem = Localised::Of("Error joining the game.");
  rooms.LeaveRoom();
  if (!rooms.IsConnected()) rooms.Connect({.userId = Customer::Instance()->custId, .version = "1"});
  co_await Until([&] { return rooms.IsConnected() || isLate(); });
  if (!rooms.IsConnected()) co_return;
  Failure failure;
  rooms.joinRoomFailed.Add(&failure,
                           [&failure](int, const std::string& message) { failure.message = message; });
  constexpr int timeToComeBack = 10'000;
  create ? rooms.CreateRoom(name, {.isVisible = false, .playerTtl = timeToComeBack}) : rooms.JoinRoom(name);
  co_await Until([&] { return rooms.Room() || !failure.message.empty() || isLate(); });
  if (!failure.message.empty()) LogInfo("The room of a friend battle: {}", failure.message);
  if (rooms.Room()) problem.clear();
}

void FriendRoom::GoToDecks(const LeagueRules& rules) {
  GameStaticData::ClearData();
  GameStaticData::gameConfig = std::make_shared<GameConfig>();
  GameConfig& config = *GameStaticData::gameConfig;
  config.gameType = GameStaticData::GameType::FRIEND;
  config.gameRules = rules;
  config.host = Rooms().IsMaster();
  config.gameID = Rooms().Room()->name;
  CustomerManager::Instance()->SetOnlineStatus(OnlineStatus::Busy);
  World::Current().scenes.Load("FriendChallengeDecksScene", SceneMode::Add);
}

void FriendRoom::Leave() {
  Rooms().LeaveRoom();
  Rooms().Disconnect();
  GameStaticData::ClearData();
  if (CustomerManager* manager = CustomerManager::Instance()) manager->SetOnlineStatus(OnlineStatus::Online);
}
