#include "matches/LoadingScreenControllerV2.h"

#include "account/AccountRequests.h"
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "battle/engine/match/PlayerMatchServices.h"
#include "battle/requests/BattleRequests.h"
#include "cards/db/DatabaseUpdater.h"
#include "cards/decks/DeckFirebaseManager.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/core/World.h"
#include "engine/data/Random.h"
#include "engine/platform/AudioDevice.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/GameTipsView.h"
#include "matches/LostMatch.h"
#include "matches/PracticeBattle.h"
#include "matches/ResultReports.h"
#include "matches/SearchRankView.h"
#include "matches/events/EventEnd.h"
#include "services/Services.h"
#include "services/UniqueId.h"
#include "ui/audio/MusicManager.h"
#include "ui/audio/Sounds.h"
#include "ui/effects/JumpingLetters.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<LoadingScreenControllerV2> registered;

using GameType = GameStaticData::GameType;

MatchRooms& Rooms() { return *Services::Current().rooms; }

std::string AnalyticsName(GameType type) {
  static constexpr std::array names = {"", "Casual", "League", "Friend", "Tutorial", "New Player Bot",
                                       "", "Event",  "Casual", "Casual"};
  const auto index = static_cast<size_t>(type);
  return index < names.size() ? names[index] : "";
}

RatingChannel ChannelOf(GameType type) {
  if (type == GameType::EVENT) return RatingChannel::Event;
  return GameStaticData::IsCasual(type) || type == GameType::TUTORIAL ? RatingChannel::Casual
                                                                      : RatingChannel::League;
}

// The battle replaces the state when it begins.
bool HasStarted(const RoomPlayer& player) {
  const Json* state = FindMember(player.properties, "gameState");
  return state && (ValueOr(*state, "battleStartSuccess", false) || ValueOr(*state, "ready", false));
}

// Another device of the player is in a match, or this one still seems to be.
bool HasActiveGame() { return !Customer::Instance()->custProfile.activeGame.empty(); }

}  // namespace

void LoadingScreenControllerV2::Bind(Binder& bind) {
  bind.Optional("loadingAnimation", loadingAnimation);
  bind("gameTips", gameTips)("rankContainer", rankContainer);
  bind("backButton", backButton)("practiceModePopup", practiceModePopup);
  bind("title", title)("reasonLabel", reasonLabel)("statusLabel", statusLabel);
  bind.Action("BackPressed", [this](Object&) { BackPressed(); });
}

void LoadingScreenControllerV2::Opened() {
  Customer* me = Customer::Instance();
  reachedAt = freeAt = world().clock.time;
  if (!GameStaticData::gameConfig) return HomeScreenSceneLoader::LoadHomeScreen();
  CanvasOverlay::Instance()->ClearAllNotifications();
  manager = MatchmakingManager::Instance();
  manager->SetEnabled(false);
  MusicManager::Instance()->FadeToPause();
  PracticeBattle::ChooseDeck(*me);
  if (!me->deck->key.empty()) DeckFirebaseManager::UpdateLastPlayedForDeck(me->deck->key);
  Rooms().joinRoomFailed.Add(this, [this](int, const std::string&) { joinFailed = true; });
  CustomerManager::Instance()->presenceChanged.Add(this, [this](OnlineStatus status) {
    if (status == OnlineStatus::Offline) StopAllRoutines();  // signed out
  });
  practiceModePopup->GetInChildren<Button>()->clicked.Add(
      this, &LoadingScreenControllerV2::PracticeModeButtonPressed);
  title->SetText(Localised::Of(TitleOf(GameStaticData::gameConfig->gameType)));
  GameStaticData::opponentData = std::make_shared<PlayerData>();
  SetupPlayerVisualAssets();
  StartSearchSound();
  StartRoutine(Search());
  Every(1, [this] { KeepPlace(); });
  if (GameStaticData::gameConfig->gameType == GameType::EVENT)
    WhenEventIsOver(*this, [this] { eventIsOver = true; });
}

void LoadingScreenControllerV2::StartSearchSound() {
  matchSearchLoop = world().Get<AudioDevice>()->CreateSource(Sounds::group);
  matchSearchLoop->SetClip(Sounds::Clip("Match Search"));
  matchSearchLoop->SetLoop(true);
  matchSearchLoop->SetVolume(0);
  matchSearchLoop->Play();
  FadeSearchSound(0.6f, 3);
}

void LoadingScreenControllerV2::FadeSearchSound(float volume, double seconds) {
  KillTweens(*this);  // it may still be coming up
  TweenValue(this, matchSearchLoop->Volume(), volume, seconds,
             [this](float now) { matchSearchLoop->SetVolume(now); });
}

// Whoever loses the connection may go at any moment; who has put the phone away isn't led into a match later.
void LoadingScreenControllerV2::Update() {
  const double now = world().clock.time;
  const bool isOver = found || !GameStaticData::gameConfig;
  if (isOver || Services::Current().network->Reachable()) reachedAt = now;
  if (isOver || backButton->ActiveSelf()) freeAt = now;
  // Of two who have met, the backend says whether they still begin.
  const bool isFree = !isOver && !GameStaticData::gameConfig->mayHaveBegun && !Opponent();
  if (now - reachedAt > longestOutage) {
    EndWith("Disconnected from server.");
  } else if (eventIsOver && isFree) {
    EndWith("The event is over.");
  } else if (now - reachedAt > longestAnswer || now - freeAt > longestHold) {
    backButton->SetActive(true);
  }
}

void LoadingScreenControllerV2::BackPressed() {
  if (!backButton->ActiveSelf()) return;
  const bool hasWaited = goingBack.Running();  // in vain for the backend's word
  StopAllRoutines();
  if (hasWaited) return GiveUp();
  AnalyticsManager::MatchmakingCancelled("Cancelled",
                                         MatchmakingManager::RoomTypeOf(GameStaticData::gameConfig->gameType),
                                         world().clock.time - begun);
  goingBack = StartRoutine(GoBack());
}

// The other player may have begun in this very moment: then the match is on.
Routine LoadingScreenControllerV2::GoBack() {
  backButton->SetActive(false);
  GameConfig& config = *GameStaticData::gameConfig;
  if (Services::Current().network->Reachable() && config.mayHaveBegun) co_await AbortBattle(config);
  if (found) co_return co_await GoToGame();
  GiveUp();
}

void LoadingScreenControllerV2::EndWith(const char* reason) {
  StopAllRoutines();
  CanvasOverlay::ShowErrorMessage(Localised::Of(reason));
  GiveUp();
}

void LoadingScreenControllerV2::GiveUp() {
  backButton->SetActive(false);  // another press may come before the next screen
  WithdrawPracticeOffer();
  if (GameStaticData::gameConfig->mayHaveBegun) SendAbort(*GameStaticData::gameConfig);
  manager->CancelMatchmaking();
  GameStaticData::ClearData();
  HomeScreenSceneLoader::LoadHomeScreen();
}

// --- What the player is told ---

const char* LoadingScreenControllerV2::TitleOf(GameType type) const {
  if (GameStaticData::IsCasual(type)) return "CASUAL GAME";
  if (type == GameType::LEAGUE) return "LEAGUE GAME";
  if (type == GameType::FRIEND) return "FRIEND GAME";
  return type == GameType::EVENT ? "EVENT GAME" : "SEARCHING";
}

void LoadingScreenControllerV2::SetupPlayerVisualAssets() { loadingAnimation->SetupPlayerVisualAssets(); }

void LoadingScreenControllerV2::ShowStatus(const std::string& text) {
  statusLabel->Play(Localised::Of(text));
}

void LoadingScreenControllerV2::ShowSearching() {
  backButton->SetActive(true);
  ShowStatus("Searching for an opponent");
}

void LoadingScreenControllerV2::WithdrawPracticeOffer() {
  practiceOffer.Cancel();
  practiceModePopup->SetActive(false);
}

void LoadingScreenControllerV2::ShowOpponentFound() {
  WithdrawPracticeOffer();
  reasonLabel->SetText("");
  ShowStatus("OPPONENT FOUND!");
  Sounds::Play("Notification");
}

// --- Finding ---

Routine LoadingScreenControllerV2::Search() {
  constexpr int mostFaults = 3;
  const GameConfig& config = *GameStaticData::gameConfig;
  const bool isInvited = MatchmakingManager::IsFriendGame() || config.acceptedGameNotification;
  begun = world().clock.time;
  ShowSearching();
  rankContainer->Show(config.gameType == GameType::LEAGUE);
  gameTips->FetchGameTips(config.gameType == GameType::LEAGUE);
  if (!isInvited) Rooms().LeaveRoom();
  hasPlace = isInvited;
  co_await manager->FetchMultiplayerConfig();
  co_await WaitForOtherMatch();
  co_await DeliverResults();
  if (!HasActiveGame()) CustomerManager::Instance()->SetOnlineStatus(OnlineStatus::Busy);
  if (problem.empty()) co_await DatabaseUpdater{}.Run();
  for (int faults = 0; !found && problem.empty();) {
    if (isInvited) {
      co_await MeetInvited();
    } else {
      co_await FindOpponent();
    }
    if (found) break;
    Sounds::Play("Error");
    manager->CancelMatchmaking();
    if (config.isBotGame) faults++;  // else it may have been the other player's
    if (isInvited || !mayRestart || faults > mostFaults) break;
    reasonLabel->SetText(Localised::Of(std::exchange(problem, {})) + " " +
                         Localised::Of("Restarting search."));
    ShowSearching();
  }
  if (found) co_return co_await GoToGame();
  MatchmakingManager::TellWhyThereIsNone(problem);
  GiveUp();
}

// Both are in their room already, unless one has turned to another app for a moment.
Routine LoadingScreenControllerV2::MeetInvited() {
  joinFailed = false;
  if (!Rooms().Room()) Rooms().ReconnectAndRejoin();
  co_await ReturnToRoom();
  if (Rooms().Room()) {
    MatchmakingManager::CreatePlayerData();
    co_await MeetInRoom(never);
  }
  if (!found && !Rooms().Room()) problem = "Disconnected from server.";
}

// The claim of a match that this device has just left goes a moment later.
Routine LoadingScreenControllerV2::WaitForOtherMatch() {
  co_await Until([] { return !HasActiveGame(); }, 3);
  if (HasActiveGame()) problem = "Account is already in a game on";
}

// A match that isn't reported when the next one begins is lost.
Routine LoadingScreenControllerV2::DeliverResults() {
  const Ref<ResultReports> reports(&Customer::Instance()->Get<ResultReports>());
  reports->SendKept();
  co_await Until([reports] { return !reports || !reports->IsSending(); }, longestAnswer);
}

// --- Beginning ---

// The host first, then the guest. Whether it has begun for both is the operator's word, not the other
// player's.
Routine LoadingScreenControllerV2::StartLiveBattle() {
  GameConfig& config = *GameStaticData::gameConfig;
  bool isThere = true, started = false;
  if (!config.host) co_await WaitForOpponent(HasStarted, longestStep, isThere);
  if (isThere) co_await StartBattle(started);
  // It doesn't begin while either line is broken.
  const double end = world().clock.time + longestStep;
  const auto isOver = [&] { return found || !isThere || !problem.empty() || world().clock.time >= end; };
  while (started && !isOver()) {
    co_await Until([&] { return Rooms().Room() || joinFailed || isOver(); });
    co_await WaitForOpponent(HasStarted, end - world().clock.time, isThere);
    co_await StartBattle(started);
    if (!found) co_await Seconds(1);
  }
  if (started && !found) co_await AbortBattle(config);
  if (!found && problem.empty()) problem = WhoIsGone();
}

// When it has begun after all, the match goes on at the table, or the table tells how it ended.
Routine LoadingScreenControllerV2::AbortBattle(GameConfig& config) {
  const auto abort = co_await SendAbort(config);
  config.mayHaveBegun = !abort->succeeded && abort->error.code == BattleAbortRequest::isDecided;
  bool started = true;
  if (config.mayHaveBegun && !config.isBotGame) co_await StartBattle(started);  // again, for what was drawn
  found |= config.mayHaveBegun;
}

Sent<BattleAbortRequest> LoadingScreenControllerV2::SendAbort(const GameConfig& config) {
  const std::string me = Customer::Instance()->nickname(), other = GameStaticData::opponentData->custId;
  return Send<BattleAbortRequest>(config.gameID, Json{{"reason", "Loading Screen Error"},
                                                      {"hostNickname", config.host ? me : other},
                                                      {"guestNickname", config.host ? other : me},
                                                      {"round", 0},
                                                      {"turn", 0},
                                                      {"gameID", config.gameID}});
}

Routine LoadingScreenControllerV2::StartBattle(bool& started) {
  constexpr int isOver = 508;
  GameConfig& config = *GameStaticData::gameConfig;
  const std::shared_ptr<PlayerData> opponent = GameStaticData::opponentData;
  config.mayHaveBegun = true;
  backButton->SetActive(false);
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
    // The other player may have begun, too, and given up already.
    if (!config.isBotGame && start->error.code == isOver) co_await ShowEnd(config);
    const bool hasDeck = Customer::Instance()->deck->AllCardsOwned();  // a friend may have taken a card
    mayRestart = start->error.code != isOver && hasDeck;
    problem = !hasDeck     ? "This deck needs more cards before it can play."
              : mayRestart ? "Error starting the game."
              : started    ? "Disconnected from server."  // for so long that the match was decided
                           : "The event is over.";
    if (config.isBotGame && !start->HasAnswer()) co_await AbortBattle(config);
    config.mayHaveBegun = found;
    co_return;
  }
  // The host's own could have been changed, or belong to a season that is over.
  if (const auto& rules = start->answer.rules; rules && config.isBotGame) {
    config.gameRules = FromJson<LeagueRules>(*rules);
  } else if (rules) {
    (config.host ? GameStaticData::playerData : opponent)->rules = JsonText(*rules);
  }
  if (!config.isBotGame) opponent->rank = start->answer.opponentRank;  // not by the other player's word
  if (start->answer.deck) TakeDraw(start->answer);
  if (std::exchange(started, true)) co_return;  // the host has only asked whether the guest has begun, too
  CustomerManager::Instance()->SetGameActive(config.gameID);
  Send<GetCustomerSummaryRequest>(opponent->custId).Then(manager, [opponent](const auto& summary) {
    opponent->iFollow = summary->answer.iFollow;
    opponent->followsMe = summary->answer.followsMe;
  });
}

Routine LoadingScreenControllerV2::ShowEnd(const GameConfig& config) {
  bool isShown = false;
  co_await LostMatch::ShowEnd(
      LiveMatchRecord::Of(config, *GameStaticData::playerData, *GameStaticData::opponentData), false,
      isShown);
  if (!isShown) co_return;
  Rooms().LeaveRoom();
  co_await Until([] { return false; });  // the next scene takes over
}

// The room keeps the place of whoever was cut off for ten seconds, and for 15 once the match has begun. The
// way to the table may take longer.
void LoadingScreenControllerV2::KeepPlace() {
  if (hasPlace && !Rooms().IsConnected()) Rooms().ReconnectAndRejoin();
}

// The match has begun for both: from now on whoever leaves has lost. A game that crashes on the way to the
// table finds back there.
void LoadingScreenControllerV2::TakeDraw(const BattleStartResponse& answer) {
  const GameConfig& config = *GameStaticData::gameConfig;
  PlayerData &me = *GameStaticData::playerData, &opponent = *GameStaticData::opponentData;
  Populate(me, {{"deck", *answer.deck}});
  if (answer.opponentDeck) Populate(opponent, {{"deck", *answer.opponentDeck}});
  if (config.host && answer.roundOrder) Populate(me, {{"roundOrder", *answer.roundOrder}});
  PlayerMatchServices().KeepMatch(ToJson(LiveMatchRecord::Of(config, me, opponent)));
  found = true;
}

Routine LoadingScreenControllerV2::GoToGame() {
  const GameConfig& config = *GameStaticData::gameConfig;
  backButton->SetActive(false);  // it may have come during a long answer
  AnalyticsManager::GameStarted(AnalyticsName(config.gameType), config.isBotGame, world().clock.time - begun);
  if (!config.isBotGame)
    MatchmakingManager::UpdateCachedOpponentData(GameStaticData::opponentData->custId, config.gameType);
  FadeSearchSound(0, 2);
  ShowStatus("GOING TO GAME...");
  rankContainer->Hide();
  co_await MeetFaceToFace();
  world().scenes.Load(GameStaticData::multiplayerConfig.gameSceneName);
}

Routine LoadingScreenControllerV2::MeetFaceToFace() {
  loadingAnimation->BringDownOpponentArea();
  co_await Seconds(2.5);
  loadingAnimation->SetDontDestroyOnLoad();
}
