#include "matches/LoadingScreenControllerV2.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "cards/db/DatabaseManager.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/core/World.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"
#include "matches/BattleRequests.h"
#include "matches/CasualMatch.h"
#include "matches/PracticeBattle.h"
#include "services/Services.h"
#include "ui/navigation/SceneUtilities.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<LoadingScreenControllerV2> registered;

constexpr int64_t longestAnswer = 5000;     // of the lobby, in milliseconds
constexpr int64_t longestOpponent = 15000;  // for each step of the other player

MatchRooms& Rooms() { return *Services::Current().rooms; }

// The battle replaces the state when it begins.
bool HasStarted(const RoomPlayer& player) {
  const Json* state = FindMember(player.properties, "gameState");
  return state && (ValueOr(*state, "battleStartSuccess", false) || ValueOr(*state, "ready", false));
}

}  // namespace

void LoadingScreenControllerV2::Bind(Binder& bind) {
  bind("manager", manager)("playerSide", playerSide)("opponentSide", opponentSide);
  bind("searchingView", searchingView)("backButton", backButton)("vsText", vsText);
  bind("statusLabel", statusLabel);
  bind.Action("BackPressed", [this](Object&) { BackPressed(); });
}

void LoadingScreenControllerV2::Opened() {
  if (!Customer::Instance()) return world().scenes.Load("AppLaunchScene");
  Rooms().joinRoomFailed.Add(this, [this](int, const std::string&) { joinFailed = true; });
  StartRoutine(Search());
}

void LoadingScreenControllerV2::BackPressed() {
  if (!backButton->ActiveSelf()) return;
  StopAllRoutines();
  Rooms().LeaveRoom();
  GameStaticData::ClearData();
  SceneUtilities::LoadHomeScreen();
}

void LoadingScreenControllerV2::ShowSearching(bool searching) {
  backButton->SetActive(searching);
  statusLabel->SetText(Localised::Of(searching ? "Searching for an opponent" : "Opponent found!"));
}

Routine LoadingScreenControllerV2::Search() {
  ShowSearching(true);
  Rooms().LeaveRoom();
  std::shared_ptr<GameConfig> league = GameStaticData::gameConfig;
  if (league && league->gameType != GameStaticData::GameType::LEAGUE) league.reset();
  PracticeBattle::Prepare();
  playerSide->Show(
      {.nickname = Customer::Instance()->ShownNickname(), .custId = Customer::Instance()->custId});
  co_await manager->FetchMultiplayerConfig();
  // The first matches are against bots, and so are those of leagues.
  if (!league && Customer::Instance()->casualGamesPlayed >=
                     RemoteConfigVariablesManager::GetIntVariable("casualBotGames"))
    co_await FindLiveOpponent();
  if (!found) {
    backButton->SetActive(false);
    co_await CasualMatch::FindBot(found, league);
  }
  if (found) co_return co_await GoToGame();
  GameStaticData::ClearData();
  CanvasOverlay::ShowErrorMessage(Localised::Of("Error fetching opponent data."));
  SceneUtilities::LoadHomeScreen();
}

Routine LoadingScreenControllerV2::FindLiveOpponent() {
  constexpr int standardWait = 10;
  const int configured = GameStaticData::multiplayerConfig.casual_opponent_timeout;
  const int64_t end = world().clock.UtcNow() + 1000LL * (configured > 0 ? configured : standardWait);
  Random random;
  while (!found && world().clock.UtcNow() < end) {
    ShowSearching(true);
    co_await EnterRoom();
    // Two who began at the same moment each wait in a room of their own: now and then one looks again.
    const int64_t nextLook = world().clock.UtcNow() + random.Int(2000, 5000);
    if (Rooms().Room()) co_await Meet(std::min(end, nextLook));
    if (!found) Rooms().LeaveRoom();
  }
}

Routine LoadingScreenControllerV2::EnterRoom() {
  const int64_t end = world().clock.UtcNow() + longestAnswer;
  const auto isLate = [this, end] { return world().clock.UtcNow() >= end; };
  manager->ConnectAndJoinLobby();
  co_await Until([=, this] { return manager->HasRoomList() || isLate(); });
  if (!manager->HasRoomList()) co_return;
  joinFailed = false;
  const std::string room = manager->TakeBestRoom();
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
                                                   bool& isThere) {
  const int64_t end = world().clock.UtcNow() + longestOpponent;
  co_await Until(
      [this, &isReady, end] { return !Opponent() || isReady(*Opponent()) || world().clock.UtcNow() >= end; });
  isThere = Opponent() && isReady(*Opponent());
}

Routine LoadingScreenControllerV2::Meet(int64_t searchEnd) {
  MatchmakingManager::CreatePlayerData();
  co_await Until(
      [this, searchEnd] { return !Rooms().Room() || Opponent() || world().clock.UtcNow() >= searchEnd; });
  if (!Opponent()) co_return;
  ShowSearching(false);
  if (Rooms().IsMaster()) Rooms().ChangeRoom({{"isVisible", false}, {"isOpen", false}});
  bool isThere = false;
  co_await WaitForOpponent([](const RoomPlayer& player) { return player.properties.contains("deck"); },
                           isThere);
  if (isThere && MatchmakingManager::ReadOpponent(*Opponent(), *GameStaticData::opponentData))
    co_await StartBattle();
}

// The host first, then the guest.
Routine LoadingScreenControllerV2::StartBattle() {
  GameConfig& config = *GameStaticData::gameConfig;
  config.gameID = Rooms().Room()->name;
  config.host = Rooms().IsMaster();
  config.gameType = GameStaticData::GameType::CASUAL;
  config.isBotGame = config.isPracticeGame = config.usingGhostDeck = false;
  bool isThere = true;
  if (!config.host) co_await WaitForOpponent(HasStarted, isThere);
  if (!isThere) co_return;

  std::vector<int> cards;
  for (const std::string& code : GameStaticData::playerData->deck)
    cards.push_back(DatabaseManager::GetCardModelWithCode(code)->id);
  const std::string gameID = config.gameID;
  const auto start = co_await Send<BattleStartRequest>(
      BattleStartRequest::Match{.gameID = gameID,
                                .host = config.host,
                                .channel = RatingChannel::Casual,
                                .oppCustId = std::stoll(GameStaticData::opponentData->custId),
                                .deckUsed = cards});
  if (!start->succeeded) co_return;
  Rooms().SetProperties({{"gameState", {{"battleStartSuccess", true}}}});
  co_await WaitForOpponent(HasStarted, found);
  if (!found) Send<BattleAbortRequest>(gameID, Json{{"reason", "Loading Screen Error"}, {"gameID", gameID}});
}

Routine LoadingScreenControllerV2::GoToGame() {
  const PlayerData& opponent = *GameStaticData::opponentData;
  ShowSearching(false);
  searchingView->SetActive(false);
  opponentSide->Show(opponent);
  for (Object* shown : {&opponentSide->object(), vsText.Get()}) {
    shown->SetActive(true);
    shown->rect.SetScale(0.2f);
    TweenTo(*shown, Property::Scale, 1, 0.5).Ease(Easing::OutBack);
  }
  co_await Seconds(2);
  world().scenes.Load(GameStaticData::multiplayerConfig.gameSceneName);
}
