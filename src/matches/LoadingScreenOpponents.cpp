// How the search screen comes by an opponent: another player in an open room, a bot, or practice meanwhile.
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/World.h"
#include "engine/data/Files.h"
#include "engine/ui/Text.h"
#include "matches/LoadingScreenControllerV2.h"
#include "matches/PracticeBattle.h"
#include "services/Services.h"
#include "services/UniqueId.h"

namespace {
using GameType = GameStaticData::GameType;
MatchRooms& Rooms() { return *Services::Current().rooms; }

bool HasDeck(const RoomPlayer& player) { return player.properties.contains("deck"); }

// Who was invited chooses a deck first, and friends take their time. In seconds.
double PatienceFor(GameType type) {
  if (type == GameType::FRIEND) return std::numeric_limits<double>::infinity();
  return GameStaticData::IsCasual(type) ? 15 : 40;
}

}  // namespace

bool LoadingScreenControllerV2::IsNewPlayer(GameType gameType) const {
  const Customer& me = *Customer::Instance();
  const auto botGames = [](const char* key) { return RemoteConfigVariablesManager::GetIntVariable(key); };
  if (GameStaticData::IsCasual(gameType)) return me.casualGamesPlayed < botGames("casualBotGames");
  return gameType == GameType::LEAGUE && me.leagueGamesPlayed < botGames("leagueBotGames");
}

Routine LoadingScreenControllerV2::FindOpponent() {
  GameConfig& config = *GameStaticData::gameConfig;
  problem.clear();
  botsRefused = false;
  config.isBotGame = config.usingGhostDeck = config.isPracticeGame = false;
  if (!IsNewPlayer(config.gameType)) co_return co_await FindLiveOpponent();
  if (GameStaticData::IsCasual(config.gameType)) config.gameType = GameType::BEGINNER;
  co_await FindBot();
}

std::optional<int> LoadingScreenControllerV2::SecondsToBot(GameType gameType) const {
  constexpr int standardWait = 10;
  const MultiplayerConfig& config = GameStaticData::multiplayerConfig;
  const auto orStandard = [](int seconds) { return seconds > 0 ? seconds : standardWait; };
  if (GameStaticData::IsCasual(gameType)) return orStandard(config.casual_opponent_timeout);
  if (!config.bots_enabled || (gameType == GameType::EVENT && !config.events_bots_enabled)) return {};
  const Customer& me = *Customer::Instance();
  const int64_t score = gameType == GameType::EVENT ? me.currentEventScore : me.currentScore;
  return orStandard(GameStaticData::GetThreshold(gameType, "bot")->ValueFor(static_cast<double>(score)));
}

// Two who began at the same moment each wait in a room of their own, and look from there for others.
Routine LoadingScreenControllerV2::FindLiveOpponent() {
  constexpr double betweenLooks = 1;
  const auto now = [this] { return world().clock.time; };
  const std::optional<int> wait = SecondsToBot(GameStaticData::gameConfig->gameType);
  if (botTime == 0) botTime = wait ? now() + *wait : never;
  OfferPractice();
  while (!found && problem.empty()) {
    if (now() >= botTime && !botsRefused) {
      co_await FindBot();
      continue;
    }
    joinFailed = hasPlace = false;
    if (!Rooms().Room() && Rooms().ReconnectAndRejoin()) {  // somebody may have come just as the line broke
      co_await ReturnToRoom();
      Rooms().Room() ? TakeSeat() : Rooms().LeaveRoom();
    } else {
      co_await EnterRoom();
    }
    const double nextLook = now() + betweenLooks;
    if (Rooms().Room()) co_await MeetInRoom(botsRefused ? nextLook : std::min(botTime, nextLook));
    if (!found && Rooms().Room() && !Rooms().LocalPlayer()->IsHost()) Rooms().LeaveRoom();
  }
}

Routine LoadingScreenControllerV2::ReturnToRoom() {
  hasPlace = true;
  co_await Until([this] { return Rooms().Room() || joinFailed; }, longestReturn);
}

Routine LoadingScreenControllerV2::EnterRoom() {
  const double end = world().clock.time + longestAnswer;
  manager->ConnectAndJoinLobby();
  co_await Until([this, end] { return manager->HasRoomList() || world().clock.time >= end; });
  if (!manager->HasRoomList()) co_return;
  const std::string others = manager->TakeBestRoom();
  if (others.empty() && Rooms().Room()) co_return;
  // Never the last one's name: others have seen it, and may have taken it since.
  const std::string room = others.empty() ? UniqueId() : others;
  others.empty() ? manager->CreateRoom(room) : Rooms().JoinRoom(room);
  co_await Until([&] {
    return joinFailed || !Rooms().IsConnected() || (Rooms().Room() && Rooms().Room()->name == room);
  });
  if (Rooms().Room()) TakeSeat();
}

void LoadingScreenControllerV2::TakeSeat() {
  GameStaticData::gameConfig->host = Rooms().LocalPlayer()->IsHost();
  GameStaticData::gameConfig->gameID = Rooms().Room()->name;
  MatchmakingManager::CreatePlayerData();
}

const RoomPlayer* LoadingScreenControllerV2::Opponent() {
  if (!Rooms().Room()) return nullptr;
  for (const RoomPlayer& player : Rooms().Room()->players)
    if (player.userId != Rooms().Me().userId) return &player;
  return nullptr;
}

const char* LoadingScreenControllerV2::WhoIsGone() {
  return Rooms().Room() ? MatchmakingManager::opponentLeft : "Disconnected from server.";
}

Routine LoadingScreenControllerV2::WaitForOpponent(std::function<bool(const RoomPlayer&)> isReady,
                                                   double patience, bool& isThere) {
  const auto isAway = [this] { return !Rooms().Room() && !joinFailed; };  // the place is kept
  // Nothing begins before the own deck has arrived.
  const auto areReady = [&] { return Rooms().IsHeard() && isReady(*Opponent()); };
  co_await Until([&] { return !isAway() && (!Opponent() || areReady()); }, patience);
  isThere = Opponent() && isReady(*Opponent());
}

Routine LoadingScreenControllerV2::MeetInRoom(double end) {
  const GameConfig& config = *GameStaticData::gameConfig;
  // Only the host of an open room is alone in it for a while.
  if (config.host && end != never)
    co_await Until([=, this] { return !Rooms().Room() || Opponent() || world().clock.time >= end; });
  if (!Opponent()) {
    if (end == never) problem = MatchmakingManager::opponentLeft;
    co_return;
  }
  hasPlace = true;
  joinFailed = false;
  if (config.host) MatchmakingManager::CloseRoomToOthers();
  if (!HasDeck(*Opponent()) && !GameStaticData::IsCasual(config.gameType)) {
    WithdrawPracticeOffer();
    ShowStatus(StatusWithoutDeck(config.gameType));
  }
  bool isThere = false;
  co_await WaitForOpponent(HasDeck, PatienceFor(config.gameType), isThere);
  if (!isThere) {
    problem = WhoIsGone();
  } else if (!MatchmakingManager::ReadOpponent(*Opponent(), *GameStaticData::opponentData)) {
    problem = "Error fetching opponent data.";
  } else {
    ShowOpponentFound();
    co_await StartLiveBattle();
  }
}

const char* LoadingScreenControllerV2::StatusWithoutDeck(GameType gameType) const {
  return gameType == GameType::EVENT ? "OPPONENT FOUND!" : "OPPONENT IS SELECTING THEIR DECK";
}

// Events may take none but those with a player's deck.
bool LoadingScreenControllerV2::Accepts(const PlayerData& bot) const {
  return GameStaticData::gameConfig->gameType != GameType::EVENT ||
         (!GameStaticData::multiplayerConfig.events_ignore_bots && bot.isGhostBot);
}

Routine LoadingScreenControllerV2::FindBot() {
  GameConfig& config = *GameStaticData::gameConfig;
  WithdrawPracticeOffer();
  hasPlace = false;
  Rooms().LeaveRoom();
  const std::shared_ptr<PlayerData> bot = co_await manager->LoadBot();
  if (!bot) {
    problem = HasRoom(Services::Current().data) ? "Error fetching opponent data."
                                                : "This device has no room left. Make some, and try again.";
  } else if (!Accepts(*bot)) {
    config.isBotGame = false;
    botsRefused = true;
  } else {
    *GameStaticData::opponentData = *bot;
    config.host = true;
    config.gameID = UniqueId();
    ShowOpponentFound();
    co_await StartBattle(found);
  }
}

// --- Practising meanwhile ---

void LoadingScreenControllerV2::OfferPractice() {
  const bool isOffered = GameStaticData::gameConfig->gameType == GameType::LEAGUE &&
                         GameStaticData::multiplayerConfig.practice_popup_enabled;
  if (!isOffered) return;
  const double score = static_cast<double>(Customer::Instance()->currentScore);
  practiceOffer = After(GameStaticData::GetThreshold(GameType::LEAGUE, "practice")->ValueFor(score),
                        [this] { practiceModePopup->SetActive(true); });
}

void LoadingScreenControllerV2::PracticeModeButtonPressed() {
  StopAllRoutines();
  StartRoutine(Practise());
}

Routine LoadingScreenControllerV2::Practise() {
  practiceModePopup->SetActive(false);
  backButton->SetActive(false);
  Rooms().LeaveRoom();
  const std::shared_ptr<PlayerData> bot = co_await PracticeBattle::FindBot();
  GameStaticData::gameConfig->isPracticeGame = true;
  GameStaticData::gameConfig->gameID = UniqueId();
  *GameStaticData::opponentData = *bot;
  AnalyticsManager::GameStarted("", true, world().clock.time - begun);
  CustomerManager::Instance()->SetOnlineStatus(OnlineStatus::Online);
  world().scenes.Load(GameStaticData::multiplayerConfig.gameSceneName);
}
