#include "matches/LoadingScreenControllerV2.h"

#include "account/AccountRequests.h"
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "cards/db/DatabaseUpdater.h"
#include "collection/decks/DeckFirebaseManager.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/BattleRequests.h"
#include "matches/GameTipsView.h"
#include "matches/PracticeBattle.h"
#include "matches/SearchRankView.h"
#include "services/Services.h"
#include "services/UniqueId.h"
#include "ui/audio/MusicManager.h"
#include "ui/audio/Sounds.h"
#include "ui/effects/JumpingLetters.h"
#include "ui/navigation/SceneUtilities.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<LoadingScreenControllerV2> registered;

using GameType = GameStaticData::GameType;

constexpr double longestAnswer = 5;  // of the lobby, in seconds
constexpr double longestStep = 15;   // of the other player
constexpr int64_t never = std::numeric_limits<int64_t>::max();

MatchRooms& Rooms() { return *Services::Current().rooms; }

bool IsCasual(GameType type) { return GameStaticData::IsCasual(type); }

const char* TitleOf(GameType type) {
  if (IsCasual(type)) return "CASUAL GAME";
  if (type == GameType::LEAGUE) return "LEAGUE GAME";
  if (type == GameType::FRIEND) return "FRIEND GAME";
  return type == GameType::EVENT ? "EVENT GAME" : "SEARCHING";
}

std::string AnalyticsName(GameType type) {
  static constexpr std::array names = {"", "Casual", "League", "Friend", "Tutorial", "New Player Bot",
                                       "", "Event",  "Casual", "Casual"};
  const auto index = static_cast<size_t>(type);
  return index < names.size() ? names[index] : "";
}

RatingChannel ChannelOf(GameType type) {
  if (type == GameType::EVENT) return RatingChannel::Event;
  return IsCasual(type) || type == GameType::TUTORIAL ? RatingChannel::Casual : RatingChannel::League;
}

// The battle replaces the state when it begins.
bool HasStarted(const RoomPlayer& player) {
  const Json* state = FindMember(player.properties, "gameState");
  return state && (ValueOr(*state, "battleStartSuccess", false) || ValueOr(*state, "ready", false));
}

bool HasDeck(const RoomPlayer& player) { return player.properties.contains("deck"); }

// Another device of the player is in a match, or this one still seems to be.
bool HasActiveGame() { return !Customer::Instance()->custProfile.activeGame.empty(); }

}  // namespace

void LoadingScreenControllerV2::Bind(Binder& bind) {
  bind("loadingAnimation", loadingAnimation)("gameTips", gameTips)("rankContainer", rankContainer);
  bind("backButton", backButton)("practiceModePopup", practiceModePopup);
  bind("title", title)("reasonLabel", reasonLabel)("statusLabel", statusLabel);
  bind.Action("BackPressed", [this](Object&) { BackPressed(); });
  bind.Action("PracticeModeButtonPressed", &LoadingScreenControllerV2::PracticeModeButtonPressed);
}

void LoadingScreenControllerV2::Opened() {
  Customer* me = Customer::Instance();
  if (!me) return world().scenes.Load("AppLaunchScene");
  if (!GameStaticData::gameConfig) return SceneUtilities::LoadHomeScreen();
  CanvasOverlay::Instance()->ClearAllNotifications();
  manager = MatchmakingManager::Instance();
  manager->SetEnabled(false);
  MusicManager::Instance()->FadeToPause();
  PracticeBattle::ChooseDeck(*me);
  if (!me->deck->key.empty()) DeckFirebaseManager::UpdateLastPlayedForDeck(me->deck->key);
  Rooms().joinRoomFailed.Add(this, [this](int, const std::string&) { joinFailed = true; });
  title->SetText(Localised::Of(TitleOf(GameStaticData::gameConfig->gameType)));
  GameStaticData::opponentData = std::make_shared<PlayerData>();
  loadingAnimation->SetupPlayerVisualAssets();
  StartRoutine(Search());
}

void LoadingScreenControllerV2::BackPressed() {
  if (!backButton->ActiveSelf()) return;
  StopAllRoutines();
  AnalyticsManager::MatchmakingCancelled("Cancelled",
                                         MatchmakingManager::RoomTypeOf(GameStaticData::gameConfig->gameType),
                                         static_cast<double>(world().clock.UtcNow() - begun) / 1000);
  GiveUp();
}

void LoadingScreenControllerV2::GiveUp() {
  manager->CancelMatchmaking();
  GameStaticData::ClearData();
  SceneUtilities::LoadHomeScreen();
}

// --- What the player is told ---

void LoadingScreenControllerV2::ShowStatus(const std::string& text) {
  statusLabel->Play(Localised::Of(text));
}

void LoadingScreenControllerV2::ShowSearching() {
  if (backButton->ActiveSelf()) return;
  backButton->SetActive(true);
  ShowStatus("Searching for an opponent");
}

void LoadingScreenControllerV2::ShowOpponentFound() {
  practiceOffer.Cancel();
  practiceModePopup->SetActive(false);
  backButton->SetActive(false);
  reasonLabel->SetText("");
  ShowStatus("OPPONENT FOUND!");
  Sounds::Play("Notification");
}

// --- Finding ---

Routine LoadingScreenControllerV2::Search() {
  constexpr int mostRestarts = 3;
  const GameConfig& config = *GameStaticData::gameConfig;
  const bool isInvited =
      Rooms().Room() && (MatchmakingManager::IsFriendGame() || config.acceptedGameNotification);
  begun = world().clock.UtcNow();
  ShowSearching();
  rankContainer->Show(config.gameType == GameType::LEAGUE);
  gameTips->FetchGameTips(config.gameType == GameType::LEAGUE);
  if (!isInvited) Rooms().LeaveRoom();
  co_await manager->FetchMultiplayerConfig();
  co_await WaitForOtherMatch();
  if (!HasActiveGame()) CustomerManager::Instance()->SetOnlineStatus(OnlineStatus::Busy);
  if (problem.empty()) co_await DatabaseUpdater{}.Run();
  for (int restarts = 0; !found && problem.empty(); restarts++) {
    if (isInvited) {
      co_await MeetInRoom(never);
    } else {
      co_await FindOpponent();
    }
    if (found) break;
    Sounds::Play("Error");
    manager->CancelMatchmaking();
    if (isInvited || !mayRestart || restarts >= mostRestarts) break;
    reasonLabel->SetText(Localised::Of(std::exchange(problem, {})) + " " +
                         Localised::Of("Restarting search."));
  }
  if (found) co_return co_await GoToGame();
  CanvasOverlay::ShowErrorMessage(Localised::Of(problem));
  GiveUp();
}

// The claim of a match that this device has just left goes a moment later.
Routine LoadingScreenControllerV2::WaitForOtherMatch() {
  const int64_t end = world().clock.UtcNow() + 3000;
  co_await Until([this, end] { return !HasActiveGame() || world().clock.UtcNow() >= end; });
  if (HasActiveGame()) problem = "Account is already in a game on";
}

bool LoadingScreenControllerV2::IsNewPlayer(GameType gameType) {
  const Customer& me = *Customer::Instance();
  const auto botGames = [](const char* key) { return RemoteConfigVariablesManager::GetIntVariable(key); };
  if (IsCasual(gameType)) return me.casualGamesPlayed < botGames("casualBotGames");
  return gameType == GameType::LEAGUE && me.leagueGamesPlayed < botGames("leagueBotGames");
}

Routine LoadingScreenControllerV2::FindOpponent() {
  GameConfig& config = *GameStaticData::gameConfig;
  problem.clear();
  botsRefused = false;
  config.isBotGame = config.usingGhostDeck = config.isPracticeGame = false;
  if (!IsNewPlayer(config.gameType)) co_return co_await FindLiveOpponent();
  if (IsCasual(config.gameType)) config.gameType = GameType::BEGINNER;
  co_await FindBot();
}

// Nothing where only other players will do.
std::optional<int> LoadingScreenControllerV2::SecondsToBot(GameType gameType) {
  constexpr int standardWait = 10;
  const MultiplayerConfig& config = GameStaticData::multiplayerConfig;
  const auto orStandard = [](int seconds) { return seconds > 0 ? seconds : standardWait; };
  if (IsCasual(gameType)) return orStandard(config.casual_opponent_timeout);
  if (!config.bots_enabled || (gameType == GameType::EVENT && !config.events_bots_enabled)) return {};
  const Customer& me = *Customer::Instance();
  const int64_t score = gameType == GameType::EVENT ? me.currentEventScore : me.currentScore;
  return orStandard(GameStaticData::GetThreshold(gameType, "bot")->ValueFor(static_cast<double>(score)));
}

Routine LoadingScreenControllerV2::FindLiveOpponent() {
  const auto now = [this] { return world().clock.UtcNow(); };
  const std::optional<int> wait = SecondsToBot(GameStaticData::gameConfig->gameType);
  const int64_t botTime = wait ? now() + *wait * 1000LL : never;
  OfferPractice();
  // Two who began at the same moment each wait in a room of their own: now and then one looks again.
  double pause = Random().Between(2, 5);
  while (!found && problem.empty()) {
    if (now() >= botTime && !botsRefused) {
      co_await FindBot();
      continue;
    }
    ShowSearching();
    co_await EnterRoom();
    const int64_t nextLook = now() + static_cast<int64_t>(pause * 1000);
    pause *= 4;
    if (Rooms().Room()) co_await MeetInRoom(botsRefused ? nextLook : std::min(botTime, nextLook));
    if (!found) Rooms().LeaveRoom();
  }
}

Routine LoadingScreenControllerV2::EnterRoom() {
  const double end = world().clock.time + longestAnswer;
  const auto isLate = [this, end] { return world().clock.time >= end; };
  manager->ConnectAndJoinLobby();
  co_await Until([=, this] { return manager->HasRoomList() || isLate(); });
  if (!manager->HasRoomList()) co_return;
  joinFailed = false;
  const std::string room = manager->TakeBestRoom();
  GameStaticData::gameConfig->host = room.empty();
  room.empty() ? manager->CreateRoom() : Rooms().JoinRoom(room);
  co_await Until([=, this] { return Rooms().Room() || joinFailed || isLate(); });
}

const RoomPlayer* LoadingScreenControllerV2::Opponent() {
  if (!Rooms().Room()) return nullptr;
  for (const RoomPlayer& player : Rooms().Room()->players)
    if (player.userId != Rooms().Me().userId && !player.isInactive) return &player;
  return nullptr;
}

Routine LoadingScreenControllerV2::WaitForOpponent(std::function<bool(const RoomPlayer&)> isReady,
                                                   double patience, bool& isThere) {
  const double end = world().clock.time + patience;
  co_await Until(
      [this, &isReady, end] { return !Opponent() || isReady(*Opponent()) || world().clock.time >= end; });
  isThere = Opponent() && isReady(*Opponent());
}

Routine LoadingScreenControllerV2::MeetInRoom(int64_t end) {
  constexpr double deckChoice = 40;  // after an invitation; friends take their time
  GameConfig& config = *GameStaticData::gameConfig;
  config.gameID = Rooms().Room()->name;
  MatchmakingManager::CreatePlayerData();
  // Whoever comes into a room finds its host there, or nobody.
  if (config.host)
    co_await Until([this, end] { return !Rooms().Room() || Opponent() || world().clock.UtcNow() >= end; });
  if (!Opponent()) {
    if (end == never) problem = "Opponent left the game.";
    co_return;
  }
  if (config.host) MatchmakingManager::CloseRoomToOthers();
  const bool isFriend = MatchmakingManager::IsFriendGame();
  if (HasDeck(*Opponent()) || IsCasual(config.gameType)) {
    ShowOpponentFound();
  } else {
    ShowStatus("OPPONENT IS SELECTING THEIR DECK");
    backButton->SetActive(isFriend);
  }
  bool isThere = false;
  co_await WaitForOpponent(HasDeck, isFriend ? std::numeric_limits<double>::infinity() : deckChoice, isThere);
  if (!isThere) {
    problem = "Opponent left the game.";
  } else if (!MatchmakingManager::ReadOpponent(*Opponent(), *GameStaticData::opponentData)) {
    problem = "Error fetching opponent data.";
  } else {
    ShowOpponentFound();
    co_await StartLiveBattle();
  }
}

Routine LoadingScreenControllerV2::FindBot() {
  GameConfig& config = *GameStaticData::gameConfig;
  practiceOffer.Cancel();
  practiceModePopup->SetActive(false);
  backButton->SetActive(false);
  Rooms().LeaveRoom();
  const std::shared_ptr<PlayerData> bot = co_await manager->LoadBot();
  const bool isEvent = config.gameType == GameType::EVENT;
  if (!bot) {
    problem = "Error fetching opponent data.";
  } else if (isEvent && (GameStaticData::multiplayerConfig.events_ignore_bots || !bot->isGhostBot)) {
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
  const std::shared_ptr<PlayerData> bot = co_await manager->LoadBot();
  if (!bot) {
    reasonLabel->SetText(Localised::Of("Error fetching opponent data."));
    co_return co_await Search();
  }
  GameStaticData::gameConfig->isPracticeGame = true;
  GameStaticData::gameConfig->gameID = UniqueId();
  *GameStaticData::opponentData = *bot;
  AnalyticsManager::GameStarted("", true, static_cast<double>(world().clock.UtcNow() - begun) / 1000);
  CustomerManager::Instance()->SetOnlineStatus(OnlineStatus::Online);
  world().scenes.Load(GameStaticData::multiplayerConfig.gameSceneName);
}

// --- Beginning ---

// The host first, then the guest.
Routine LoadingScreenControllerV2::StartLiveBattle() {
  const GameConfig& config = *GameStaticData::gameConfig;
  bool isThere = true, started = false;
  if (!config.host) co_await WaitForOpponent(HasStarted, longestStep, isThere);
  if (isThere) co_await StartBattle(started);
  if (started) {
    MatchmakingManager::SetCustomProperties({{"gameState", {{"battleStartSuccess", true}}}});
    co_await WaitForOpponent(HasStarted, longestStep, found);
    const std::string me = Customer::Instance()->nickname(), other = GameStaticData::opponentData->custId;
    if (!found)
      Send<BattleAbortRequest>(config.gameID, Json{{"reason", "Loading Screen Error"},
                                                   {"hostNickname", config.host ? me : other},
                                                   {"guestNickname", config.host ? other : me},
                                                   {"round", 0},
                                                   {"turn", 0},
                                                   {"gameID", config.gameID}});
  }
  if (!found && problem.empty()) problem = "Opponent left the game.";
}

Routine LoadingScreenControllerV2::StartBattle(bool& started) {
  constexpr int isOver = 508;
  const GameConfig& config = *GameStaticData::gameConfig;
  const std::shared_ptr<PlayerData> opponent = GameStaticData::opponentData;
  const auto start = co_await Send<BattleStartRequest>(
      BattleStartRequest::Match{.gameID = config.gameID,
                                .host = config.host,
                                .ai = config.isBotGame,
                                .friendGame = MatchmakingManager::IsFriendGame(),
                                .channel = ChannelOf(config.gameType),
                                .tutorial = IsOneOf(config.gameType, GameType::TUTORIAL, GameType::BEGINNER),
                                .oppCustId = std::stoll(opponent->custId),
                                .deckUsed = Customer::Instance()->deck->cards,
                                .botResponseData = opponent->botResponseData});
  if (!start->succeeded) {
    problem = "Error starting the game.";
    mayRestart = start->error.code != isOver;
    co_return;
  }
  CustomerManager::Instance()->SetGameActive(config.gameID);
  Send<GetCustomerSummaryRequest>(opponent->custId).Then(manager, [opponent](const auto& summary) {
    opponent->iFollow = summary->answer.iFollow;
    opponent->followsMe = summary->answer.followsMe;
  });
  started = true;
}

Routine LoadingScreenControllerV2::GoToGame() {
  const GameConfig& config = *GameStaticData::gameConfig;
  AnalyticsManager::GameStarted(AnalyticsName(config.gameType), config.isBotGame,
                                static_cast<double>(world().clock.UtcNow() - begun) / 1000);
  if (!config.isBotGame)
    MatchmakingManager::UpdateCachedOpponentData(GameStaticData::opponentData->custId, config.gameType);
  ShowStatus("GOING TO GAME...");
  rankContainer->Hide();
  loadingAnimation->BringDownOpponentArea();
  co_await Seconds(2.5);
  loadingAnimation->SetDontDestroyOnLoad();
  world().scenes.Load(GameStaticData::multiplayerConfig.gameSceneName);
}
