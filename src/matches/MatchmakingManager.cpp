#include "matches/MatchmakingManager.h"

#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "cards/db/DatabaseManager.h"
#include "cards/decks/DeckFirebaseManager.h"
#include "matches/leagues/LeagueRequests.h"
#include "services/Services.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/BasicPopupController.h"

namespace {

constexpr double longestAnswer = 5;
constexpr const char *friendDecksScene = "FriendChallengeDecksScene", *searchScene = "GameSearchScene",
                     *resultScene = "MatchResultScene";

MatchRooms& Rooms() { return *Services::Current().rooms; }

std::string Explain(int failure) {
  const auto why = static_cast<RoomFailure>(failure);
  return Localised::Of(why == RoomFailure::NoSuchRoom                         ? "Game no longer available."
                       : IsOneOf(why, RoomFailure::Closed, RoomFailure::Full) ? "TOO SLOW"
                                                                              : "Error joining the game.");
}

}  // namespace

void MatchmakingManager::Awake() {
  CustomerManager::Instance()->presenceChanged.Add(this, &MatchmakingManager::PresenceChanged);
  Rooms().connected.Add(this, &MatchmakingManager::Connected);
  Rooms().roomListChanged.Add(this, &MatchmakingManager::RoomListChanged);
  Rooms().joinRoomFailed.Add(this, [this](int code, const std::string&) { problem = Explain(code); });
  world().paused.Add(this, &MatchmakingManager::Pause);
  world().scenes.activeChanged.Add(this, &MatchmakingManager::SceneChanged);
}

void MatchmakingManager::OnEnable() {
  MatchRooms& rooms = Rooms();
  rooms.playerEntered.Add(&whileEnabled, [](const RoomPlayer&) { CloseRoomToOthers(); });
  rooms.playerLeft.Add(&whileEnabled, [this](const RoomPlayer&) {
    if (Rooms().Room()->players.size() < 2) AbandonGame(opponentLeft);
  });
  rooms.joinedRoom.Add(&whileEnabled, [this] {  // again: the other one may have left meanwhile
    const bool isBack = GameStaticData::gameConfig && !entering.Running();
    if (isBack && Rooms().Room()->players.size() < 2) AbandonGame(opponentLeft);
  });
  rooms.joinRoomFailed.Add(&whileEnabled, [this](int, const std::string&) {
    if (!entering.Running()) AbandonGame("Game no longer available.");  // there was no way back
  });
  rooms.playerPropertiesChanged.Add(
      &whileEnabled, [](const RoomPlayer& player, const Json& changes) { TakeRules(player, changes); });
  rooms.disconnected.Add(&whileEnabled, [this](DisconnectCause cause) { Disconnected(cause); });
}

void MatchmakingManager::OnDisable() {
  MatchRooms& rooms = Rooms();
  rooms.playerEntered.RemoveOwner(&whileEnabled);
  rooms.playerLeft.RemoveOwner(&whileEnabled);
  rooms.joinedRoom.RemoveOwner(&whileEnabled);
  rooms.joinRoomFailed.RemoveOwner(&whileEnabled);
  rooms.playerPropertiesChanged.RemoveOwner(&whileEnabled);
  rooms.disconnected.RemoveOwner(&whileEnabled);
}

// --- The way there ---

void MatchmakingManager::PresenceChanged(OnlineStatus status) {
  if (status == OnlineStatus::Busy) return;
  SetEnabled(status == OnlineStatus::Online);
  if (status == OnlineStatus::Online) return ConnectAndJoinLobby();
  reconnect.Cancel();
  Rooms().Disconnect();
}

void MatchmakingManager::LoadDecks() {
  DeckFirebaseManager::FetchFirebaseDecks([self = Ref(this)](const LoadedDecks& decks) {
    if (self && !decks.failed) self->noViableDecks = decks.validDecksCount == 0;
  });
}

Routine MatchmakingManager::FetchMultiplayerConfig() {
  // Until it is there, the last one holds, which friends see in the profile.
  if (const std::string& last = Customer::Instance()->custProfile.photonVersion; !last.empty())
    version = last;
  const DataReference node = Services::Current().database.Reference("multiplayer_config");
  const Answer<bool> known;
  node.Off(configListener);
  configListener = node.On(DataEvent::Value, this, [this, known](const DataSnapshot& config) {
    if (config.value.is_object()) TakeConfig(config.value);
    known(true);
  });
  co_await Until([known] { return known.Ready(); }, longestAnswer);
}

void MatchmakingManager::TakeConfig(const Json& node) {
  MultiplayerConfig& config = GameStaticData::multiplayerConfig;
  try {
    config = FromJson<MultiplayerConfig>(node);
  } catch (const DataError& error) {
    return LogWarning("Multiplayer configuration: {}", error.what());
  }
  if (!world().scenes.exists(config.gameSceneName)) config.gameSceneName = MultiplayerConfig().gameSceneName;
  BotDifficulty& bots = config.bot_difficulty;
  const std::string botGames =
      fmt::format("{}_games", RemoteConfigVariablesManager::GetIntVariable("leagueBotGames"));
  if (const auto* difficulties = bots.remote_difficulties.Find(botGames)) bots.game_number = *difficulties;
  std::string app = Services::Current().device.version;
  std::ranges::replace(app, '.', '-');
  // Only players of one version and one protocol meet.
  if (const std::string* known = config.photon.Find(app))
    version = config.protocol == 0 ? *known : fmt::format("{}.{}", *known, config.protocol);
  if (const DataReference profile = CustomerManager::Instance()->custProfileRef)
    profile.Child("photonVersion").Set(version);
  if (Rooms().InLobby()) ConnectAndJoinLobby();
  FetchTips(config.loadingTipsTimestamp);
}

void MatchmakingManager::FetchTips(int timestamp) {
  constexpr const char* stored = "loading_tips_timestamp";
  if (timestamp <= Services::Current().preferences.GetInt(stored)) return;
  Services::Current().database.Reference("dc/search/loadingTips").Read([=](const DataSnapshot& snapshot) {
    if (!snapshot.value.is_array()) return;
    try {
      DatabaseManager::InsertGameTips(FromJson<std::vector<TQGameTip>>(snapshot.value));
      Services::Current().preferences.SetInt(stored, timestamp);
    } catch (const DataError& error) {
      LogWarning("Tips: {}", error.what());
    }
  });
}

void MatchmakingManager::ConnectAndJoinLobby() {
  if (!Customer::Instance()) return;
  if (Rooms().Me().version != version) Rooms().Disconnect();  // it was not known yet
  if (Rooms().InLobby()) return;
  hasRoomList = false;
  cachedRoomList.clear();
  if (Rooms().IsConnected()) return Rooms().JoinLobby();
  Rooms().Connect({.userId = Customer::Instance()->custId, .version = version});
}

void MatchmakingManager::Connected() {
  retryCount = 0;
  if (!IsFriendGame()) ConnectAndJoinLobby();
}

void MatchmakingManager::RoomListChanged(const std::vector<RoomInfo>& changes) {
  const bool isFirst = !std::exchange(hasRoomList, true);
  for (const RoomInfo& room : changes) {
    if (room.removed) {
      cachedRoomList.erase(room.name);
    } else {
      cachedRoomList[room.name] = room;
    }
  }
  if (!isFirst && Enabled() && CheckNotificationTime()) CheckRoomsForNotification(changes);
}

void MatchmakingManager::Disconnected(DisconnectCause cause) {
  constexpr int attempts = 10;
  if (cause == DisconnectCause::DisconnectByClientLogic) return;
  if (retryCount++ < attempts) {
    reconnect = After(1, [this] { Reconnect(); });
  } else {
    AbandonGame("Disconnected from server.");  // and, once more, into the lobby
  }
}

// Whoever is only entering a room asks for it again, and would be refused if it was entered twice.
void MatchmakingManager::Reconnect() {
  if (Rooms().Room()) return;
  if (entering.Running() || !Rooms().ReconnectAndRejoin()) ConnectAndJoinLobby();
}

// Who turns to another app keeps the place, as long as the room does.
void MatchmakingManager::Pause(bool paused) {
  if (paused) {
    const std::string scene = world().scenes.Active();
    pauseReconnect = scene == friendDecksScene || scene == searchScene;
    if (pauseReconnect) Rooms().Disconnect();
  } else if (std::exchange(pauseReconnect, false)) {
    Reconnect();
  }
}

// A link or a notification may lead away from a match that is about to begin.
void MatchmakingManager::SceneChanged(std::string from, std::string to) {
  const bool wasOnTheWay = IsOneOf(from, friendDecksScene, searchScene) && !world().scenes.IsLoaded(from);
  if (wasOnTheWay && !IsOneOf(to, searchScene, resultScene) && !GameStaticData::InBattle()) AbandonGame();
}

void MatchmakingManager::GoToDecks() {
  CustomerManager::Instance()->SetOnlineStatus(OnlineStatus::Busy);
  for (auto* open : world().FindAll<BackHandler>()) open->outlivesScreen = false;  // it has been read
  StartRoutine(OpenDecks());
}

// What the player has asked for just before may lead to a screen of its own, which comes first.
Routine MatchmakingManager::OpenDecks() {
  const auto waits = [] { return CanvasOverlay::Instance()->LoadingViewActive(); };
  do {
    co_await Until([waits] { return !waits(); });
    co_await Seconds(0.1);  // what was bought is opened only then
  } while (waits());
  world().scenes.Load(friendDecksScene, SceneMode::Add);
}

void MatchmakingManager::CloseRoomToOthers() {
  Rooms().ChangeRoom({{"isVisible", false}, {"isOpen", false}});
}

// --- Giving up ---

// Whoever waits for the way in hears of it.
void MatchmakingManager::StopEntering() {
  entering.Stop();
  entered(Localised::Of("Error joining the game."));
}

void MatchmakingManager::CancelMatchmaking() {
  StopEntering();
  reconnect.Cancel();
  CustomerManager::Instance()->SetGameInactive();
  Rooms().LeaveRoom();
}

void MatchmakingManager::AbandonGame(const std::string& reason) {
  const auto match = GameStaticData::gameConfig;
  // One against nobody goes on, whatever becomes of the connection.
  if (match && (match->isPracticeGame || match->gameType == GameType::TUTORIAL)) return;
  retryCount = 0;
  CancelMatchmaking();
  GameStaticData::gameConfig = nullptr;
  CustomerManager::Instance()->SetOnlineStatus(OnlineStatus::Online);
  if (!world().scenes.IsLoaded(friendDecksScene)) return;
  HomeScreenSceneLoader::Leave(friendDecksScene);
  if (!reason.empty()) TellWhyThereIsNone(reason);
}

// Nothing went wrong when the other player has changed their mind.
void MatchmakingManager::TellWhyThereIsNone(const std::string& reason) {
  if (reason == opponentLeft) {
    BasicPopupController::Tell(Localised::Of(reason), Localised::Of("Perhaps another time!"));
  } else {
    CanvasOverlay::ShowErrorMessage(Localised::Of(reason));
  }
}

// --- Searching ---

std::string MatchmakingManager::TakeBestRoom() {
  const GameType gameType = GameStaticData::gameConfig->gameType;
  std::string best;
  int64_t smallestDistance = std::numeric_limits<int64_t>::max();
  for (const auto& [name, room] : cachedRoomList) {
    if (!Suits(room, gameType)) continue;
    const int64_t distance = std::abs(EloFor(gameType) - ValueOr(room.properties, "C0", int64_t{0}));
    if (distance >= smallestDistance) continue;
    smallestDistance = distance;
    best = name;
  }
  cachedRoomList.erase(best);
  return best;
}

void MatchmakingManager::CreateRoom(const std::string& name) {
  const Customer& me = *Customer::Instance();
  const GameConfig& config = *GameStaticData::gameConfig;
  const bool isLeague = config.gameType == GameType::LEAGUE;
  Rooms().CreateRoom(name, {.playerTtl = playerTtl,
                            .emptyRoomTtl = playerTtl,
                            .properties = {{"C0", EloFor(config.gameType)},
                                           {"C1", me.deck->GetStrength()},
                                           {"C2", me.custProfile.level},
                                           {"C3", isLeague ? LeagueTier() : 0},
                                           {"noobThreshold", config.noobThreshold},
                                           {"firstSearchTolerance", config.firstSearchTolerance},
                                           {"secondSearchTolerance", config.secondSearchTolerance},
                                           {"nickname", me.nickname()},
                                           {"custId", me.custId},
                                           {"gameType", RoomTypeOf(config.gameType)}},
                            .lobbyProperties = {"C0", "C1", "C2", "C3", "nickname", "custId", "gameType"}});
}

int64_t MatchmakingManager::EloFor(GameType gameType) {
  const Customer& me = *Customer::Instance();
  switch (gameType) {
    case GameType::CASUAL:
      return me.casualEloRating;
    case GameType::LEAGUE:
      return me.leagueEloRating;
    case GameType::EVENT:
      return me.eventEloRating;
    default:
      return 0;
  }
}
