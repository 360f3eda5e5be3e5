// Friend battles: a private room before the deck choice, and the rules of whoever asked for the battle.
#include "account/Customer.h"
#include "app/Localised.h"
#include "cards/ownership/RWDeck.h"
#include "engine/data/Log.h"
#include "matches/MatchmakingManager.h"
#include "services/Services.h"

namespace {
MatchRooms& Rooms() { return *Services::Current().rooms; }
}  // namespace

bool MatchmakingManager::IsFriendGame() {
  return GameStaticData::gameConfig && GameStaticData::gameConfig->gameType == GameType::FRIEND;
}

Answer<std::string> MatchmakingManager::CreateFriendRoom(const std::string& name, const LeagueRules& rules) {
  return EnterRoomWith(GameType::FRIEND, rules, [name](MatchRooms& rooms) {
    rooms.CreateRoom(name, {.isVisible = false, .playerTtl = playerTtl, .emptyRoomTtl = playerTtl});
  });
}

Answer<std::string> MatchmakingManager::JoinFriendRoom(const std::string& name, const LeagueRules& agreed) {
  return EnterRoomWith(GameType::FRIEND, agreed, [name](MatchRooms& rooms) { rooms.JoinRoom(name); });
}

Answer<std::string> MatchmakingManager::EnterRoomWith(GameType gameType, const LeagueRules& rules,
                                                      std::function<void(MatchRooms&)> enter) {
  Rooms().LeaveRoom();
  GameStaticData::ClearData();
  StopEntering();
  GameStaticData::gameConfig = std::make_shared<GameConfig>(RWDeck::DeckSize());
  GameConfig& config = *GameStaticData::gameConfig;
  config.gameType = gameType;
  config.gameRules = rules;
  config.acceptedGameNotification = gameType == GameType::LEAGUE;
  SetEnabled(true);
  entered = {};
  entering = StartRoutine(EnterRoom(std::move(enter), entered));
  return entered;
}

Routine MatchmakingManager::EnterRoom(std::function<void(MatchRooms&)> enter, Answer<std::string> answer) {
  constexpr double longestEntry = 10;
  const double end = world().clock.time + longestEntry;
  // The player may have turned to another match, or signed out.
  const auto match = GameStaticData::gameConfig;
  const auto isOver = [=, this] { return world().clock.time >= end || match != GameStaticData::gameConfig; };
  if (!Rooms().IsConnected()) Rooms().Connect({.userId = Customer::Instance()->custId, .version = version});
  // A host whose line has broken makes the room anew, and the own one may break, too.
  for (int attempts = 0; attempts < 3 && !Rooms().Room(); attempts++) {
    const double next = world().clock.time + (attempts > 0 ? 0.7 : 0);
    co_await Until([=, this] { return isOver() || (Rooms().IsConnected() && world().clock.time >= next); });
    if (isOver()) break;
    problem.clear();
    enter(Rooms());
    co_await Until(
        [=, this] { return Rooms().Room() || !problem.empty() || !Rooms().IsConnected() || isOver(); });
  }
  // In a room of the league or the lobby, whoever takes their time over the deck would be sent away, and kept
  // apart from others.
  const bool isForOthers =
      IsFriendGame() && Rooms().Room() && Rooms().Room()->options.properties.contains("gameType");
  if (!Rooms().Room() || match != GameStaticData::gameConfig || isForOthers) {
    Rooms().LeaveRoom();  // it may yet let the player in
    co_return answer(problem.empty() ? Localised::Of("Error joining the game.") : problem);
  }
  GameConfig& config = *match;
  config.gameID = Rooms().Room()->name;
  config.host = Rooms().LocalPlayer()->IsHost();
  if (config.host) SetCustomProperties({{"rules", JsonText(ToJson(config.gameRules))}});
  for (const RoomPlayer& player : Rooms().Room()->players) TakeRules(player, player.properties);
  answer("");
}

// Friends have agreed on the rules with the invitation. A host who says others plays against nobody.
bool MatchmakingManager::KeepsToInvitation(const std::string& hostsRules) {
  const auto played = [](LeagueRules rules) {
    rules.ability.reset();  // `abilities` as they came; they may have changed their form on the way here
    return ToJson(rules);
  };
  const auto config = GameStaticData::gameConfig;
  if (!IsFriendGame() || config->host) return true;
  try {
    return played(FromJson<LeagueRules>(ParseJson(hostsRules))) == played(config->gameRules);
  } catch (const DataError&) {
    return false;
  }
}

// Other battles are played by the host's rules.
void MatchmakingManager::TakeRules(const RoomPlayer& player, const Json& changes) {
  const auto config = GameStaticData::gameConfig;
  const std::string text = ValueOr(changes, "rules", "");
  if (!config || config->host || IsFriendGame() || text.empty() || player.userId == Rooms().Me().userId)
    return;
  try {
    const auto rules = FromJson<LeagueRules>(ParseJson(text));
    if (rules.WhyUnplayable().empty()) config->gameRules = rules;
  } catch (const DataError& error) {
    LogWarning("The other player's rules can't be read: {}", error.what());
  }
}
