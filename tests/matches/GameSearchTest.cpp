#include "app/AppStaticData.h"
#include "app/LocalisationManager.h"
#include "battle/view/taunts/TauntHelper.h"
#include "cards/db/DatabaseManager.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "matches/LeagueGameNotification.h"
#include "matches/LoadingScreenController.h"
#include "matches/MatchmakingManager.h"
#include "matches/OtherPlayer.h"
#include "matches/challenges/FriendChallengePopup.h"
#include "matches/challenges/FriendChallengeRecievedPopup.h"
#include "matches/modes/DeckChoice.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/ErrorView.h"
#include "ui/overlay/LoadingView.h"
#include "ui/popups/BasicPopupController.h"

namespace {

using GameType = GameStaticData::GameType;

// The search screen of one player, and another one who comes and goes.
struct GameSearchTest : testing::Test {
  TestHost host;
  TemporaryFolder folder;
  TestGame game{host, folder.path / "game"};
  std::unique_ptr<Services> other;
  MatchRooms* theirs = nullptr;

  static void SetUpTestSuite() { InstallPlatform(); }
  GameSearchTest() {
    game.SignInAsGuest();
    game.Player().casualGamesPlayed = game.Player().leagueGamesPlayed = 3;
    Templates::InstallScenes(game.world);
    other = OtherPlayer(host, game, folder.path / "other");
    theirs = other->rooms.get();
  }

  void Search(GameType gameType, const char* screen = "GameSearchScene") {
    GameStaticData::ClearData();
    GameStaticData::gameConfig = std::make_shared<GameConfig>();
    GameStaticData::gameConfig->gameType = gameType;
    game.world.scenes.Load(screen);
  }
  // The other player joins the room that the searching one has opened.
  bool Join() {
    std::string open;
    theirs->roomListChanged.Add([&](const std::vector<RoomInfo>& rooms) {
      for (const RoomInfo& room : rooms) open = room.removed ? "" : room.name;
    });
    theirs->JoinLobby();
    const bool isOpen = game.Until([&] { return !open.empty(); }, 8);
    theirs->roomListChanged.Clear();
    theirs->JoinRoom(open);
    return isOpen && game.Until([&] { return theirs->Room() != nullptr; }, 5);
  }
  // Until this device has begun, and waits for the other one to do so.
  bool Meet() {
    if (!Join()) return false;
    theirs->SetProperties({{"deck", game.Player().deck->DeckCodes()}, {"nickname", "Ada"}});
    return game.Until([&] { return theirs->Room()->players.front().properties.contains("gameState"); }, 10);
  }
  // As his game reports it.
  void BeginForThem() { BeginForThem(theirs->Room()->name); }
  void BeginForThem(const std::string& match) {
    host.host.Change([&] {
      host.host.matches.Start(theirs->Me().userId, match, Json::object(), "en_GB", host.host.Now());
    });
  }
  bool IsToldOfEnd() {
    const auto* error = game.world.Find<ErrorView>();
    return error && error->Message() == "The event is over.";
  }
  bool IsInBattle(double seconds) {
    return game.Until([&] { return game.world.scenes.IsLoaded("GameScene"); }, seconds);
  }
};

TEST_F(GameSearchTest, TwoPlayersOfAnEventMeet) {
  LocalisationManager::Get().SetLanguage("de_DE");
  Search(GameType::EVENT);
  ASSERT_TRUE(Meet());
  BeginForThem();
  ASSERT_TRUE(IsInBattle(10));
  EXPECT_EQ(GameStaticData::opponentData->nickname, "Gast") << "by the operator's word, not by his own";
  EXPECT_EQ(GameStaticData::gameConfig->gameID, theirs->Room()->name);
  EXPECT_FALSE(GameStaticData::gameConfig->isBotGame);
  EXPECT_FALSE(MatchmakingManager::CheckCachedOpponentData(theirs->Me().userId, GameType::EVENT));
}

// Or both would play as the host, and the rounds that one has won would count for the other.
TEST_F(GameSearchTest, ARoomBelongsToWhoeverWasThereFirst) {
  Search(GameType::EVENT);
  const MatchRooms& mine = *game.services.rooms;
  ASSERT_TRUE(game.Until([&] { return mine.Room() != nullptr; }, 10));
  const std::string name = mine.Room()->name;
  RoomOptions options = mine.Room()->options;
  options.properties["custId"] = theirs->Me().userId;
  game.services.network->faults.offline = true;
  ASSERT_TRUE(game.Until([&] { return !mine.Room(); }, 20));
  theirs->CreateRoom(name, options);
  ASSERT_TRUE(game.Until([&] { return theirs->Room() != nullptr; }, 5));
  game.services.network->faults.offline = false;
  ASSERT_TRUE(game.Until([&] { return mine.Room() != nullptr; }, 20));
  game.Until([] { return false; }, 0.1);
  EXPECT_EQ(mine.Room()->players.size(), 2u);
  EXPECT_FALSE(GameStaticData::gameConfig->host);
}

TEST_F(GameSearchTest, WhoeverComesAsTheLineBreaksIsMetAllTheSame) {
  Search(GameType::EVENT);
  MatchRooms& mine = *game.services.rooms;
  mine.playerEntered.Add([&, breaks = 1](const RoomPlayer&) mutable {
    if (breaks-- > 0) mine.Disconnect();
  });
  ASSERT_TRUE(Join());
  theirs->SetProperties({{"deck", game.Player().deck->DeckCodes()}});
  EXPECT_TRUE(game.Until([&] { return theirs->Room()->Find(1)->properties.contains("gameState"); }, 10));
}

// Its start would overtake its deck, and be refused.
TEST_F(GameSearchTest, WhoeverIsMetOnASlowLineBeginsOnceTheirDeckHasArrived) {
  game.services.network->faults = {.delay = 1.5, .only = "/rooms"};
  Search(GameType::EVENT);
  EXPECT_TRUE(Meet());
}

// Or whoever waited for that word would be sent away as the silent one, and meet nobody for a while.
TEST_F(GameSearchTest, WhoeverReportsTheStartAndSaysNothingOfItIsMetAllTheSame) {
  Search(GameType::CASUAL);
  ASSERT_TRUE(Meet());
  const std::string match = theirs->Room()->name;
  theirs->Disconnect();
  BeginForThem(match);
  theirs->ReconnectAndRejoin();
  EXPECT_TRUE(IsInBattle(8)) << "by a guest without a line for a moment";

  theirs->LeaveRoom();
  game.Until([] { return false; }, 5);
  const Customer& me = game.Player();
  const Json room = {{"gameType", "CASUAL"},
                     {"custId", theirs->Me().userId},
                     {"C0", me.casualEloRating},
                     {"C1", me.deck->GetStrength()},
                     {"C2", me.custProfile.level}};
  theirs->CreateRoom("his",
                     {.properties = room, .lobbyProperties = {"gameType", "custId", "C0", "C1", "C2"}});
  Search(GameType::CASUAL);
  ASSERT_TRUE(game.Until([&] { return theirs->Room() && theirs->Room()->players.size() == 2; }, 10));
  theirs->SetProperties({{"deck", me.deck->DeckCodes()}});
  game.Until([] { return false; }, 1);
  BeginForThem("his");
  EXPECT_TRUE(IsInBattle(8)) << "by the host";
}

TEST_F(GameSearchTest, ATauntAfterTheMatchReachesWhoIsStillInTheRoom) {
  Search(GameType::CASUAL);
  ASSERT_TRUE(Join());
  std::string heard;
  theirs->playerPropertiesChanged.Add([&](const RoomPlayer&, const Json& changes) {
    heard += ValueOr(changes, TauntHelper::postGameTaunt, "");
  });
  ASSERT_TRUE(game.Until([&] { return game.services.rooms->Room()->players.size() == 2; }, 5));
  TauntHelper::SendPostGameTaunt(*DatabaseManager::GetNonConWithKey("classic_hello"), theirs->Me().userId);
  EXPECT_TRUE(game.Until([&] { return heard == "classic_hello"; }, 5));
}

TEST_F(GameSearchTest, WhoeverLeavesOnTheWayToTheTableHasLostAtOnce) {
  for (const double seconds : {0.0, 1.5}) {  // before this device has seen him begin, and after
    Search(GameType::EVENT);
    ASSERT_TRUE(Meet());
    BeginForThem();
    game.Until([] { return false; }, seconds);
    theirs->LeaveRoom();
    const auto hasWon = [] { return GameStaticData::gameOutcome && GameStaticData::gameOutcome->gameWon; };
    ASSERT_TRUE(game.Until(hasWon, 15)) << seconds;
    const std::string match = GameStaticData::gameConfig->gameID;
    EXPECT_EQ(host.host.matches.Find(game.Player().custId, match).status, "COMPLETED");
    game.Until([] { return false; }, 3);
  }
}

TEST_F(GameSearchTest, WhoeverGivesUpAsTheMatchBeginsLeavesTheOtherOneTheVictory) {
  Search(GameType::EVENT);
  ASSERT_TRUE(Meet());
  BeginForThem();
  SlowWork slow;
  host.host.Change([&] {
    host.host.matches.End(theirs->Me().userId, theirs->Room()->name, {{"conceded", true}}, slow,
                          host.host.Now());
  });
  const auto isShown = [&] { return game.world.scenes.IsLoaded("MatchResultScene"); };
  ASSERT_TRUE(game.Until(isShown, 10));
  game.Until([] { return false; }, 2);
  EXPECT_TRUE(isShown() && GameStaticData::gameConfig && GameStaticData::gameOutcome->gameWon);
  EXPECT_FALSE(game.world.Find<ErrorView>());
}

// In a tunnel or on purpose. A device that waited for his word would count as silent, too.
TEST_F(GameSearchTest, WhoeverFallsSilentAsTheMatchBeginsHasLost) {
  Search(GameType::EVENT);
  ASSERT_TRUE(Meet());
  BeginForThem();
  theirs->Disconnect();
  ASSERT_TRUE(IsInBattle(8));
  EXPECT_TRUE(game.Until([] { return GameStaticData::gameOutcome->gameWon; }, 20));
}

TEST_F(GameSearchTest, ATunnelOfThirteenSecondsIsNotTooLongAsTheMatchBegins) {
  Search(GameType::EVENT);
  ASSERT_TRUE(Meet());
  BeginForThem();
  game.services.network->faults.offline = true;
  game.Until([] { return false; }, 13);
  theirs->SetProperties({{"heartbeat", true}});
  game.services.network->faults.offline = false;
  ASSERT_TRUE(IsInBattle(8));
  game.Until([] { return false; }, 3);
  EXPECT_TRUE(game.services.rooms->Room());
  EXPECT_EQ(host.host.matches.Find(game.Player().custId, theirs->Room()->name).status, "STARTED");
}

TEST_F(GameSearchTest, WhoeverFindsNoWayBackToTheTableIsSoonTold) {
  Search(GameType::EVENT);
  ASSERT_TRUE(Meet());
  BeginForThem();
  ASSERT_TRUE(IsInBattle(8));
  NetworkFaults& faults = game.services.network->faults;
  faults.offline = true;
  game.Until([] { return false; }, 1);
  faults = {.silent = true};
  const auto isOver = [] {
    return GameStaticData::gameConfig->gameEndState == GameStaticData::GameEndState::DISCONNECTED;
  };
  EXPECT_TRUE(game.Until(isOver, 45));
}

TEST_F(GameSearchTest, ThatTheEventIsOverEndsASearchAtOnceButNoMatch) {
  const int64_t end = host.host.seasons.At(Channel::Event, host.host.Now()).end;
  game.world.clock.DriveByHand(end - 2000);
  Search(GameType::EVENT);
  ASSERT_TRUE(Join());
  ASSERT_LT(host.host.Now(), end);
  game.Until([&] { return host.host.Now() > end + 2500; });
  EXPECT_FALSE(IsToldOfEnd());
  theirs->LeaveRoom();
  EXPECT_TRUE(game.Until([&] { return IsToldOfEnd(); }, 3));
}

TEST_F(GameSearchTest, WhoeverWakesInTheNextEventReadsThatTheirsIsOver) {
  const Season event = host.host.seasons.At(Channel::Event, host.host.Now());
  game.world.clock.DriveByHand(event.start + 1000);
  Search(GameType::EVENT);
  game.world.Run(2, 0.1);
  EXPECT_FALSE(IsToldOfEnd());
  game.world.clock.DriveByHand(event.next + 1000);
  EXPECT_TRUE(game.Until([&] { return IsToldOfEnd(); }, 3));
}

TEST_F(GameSearchTest, WhoLeavesAgainIsReplacedByABot) {
  Search(GameType::CASUAL);
  ASSERT_TRUE(Join());
  theirs->LeaveRoom();
  ASSERT_TRUE(IsInBattle(40));
  EXPECT_TRUE(GameStaticData::gameConfig->isBotGame);
  EXPECT_EQ(GameStaticData::opponentData->deck.size(), 18u);
}

TEST_F(GameSearchTest, ASilentGuestKeepsNeitherTheRobotNorTheWayBackAway) {
  const auto hasWayBack = [&] { return game.world.Find("backButton") != nullptr; };
  const auto meet = [&] {
    Search(GameType::LEAGUE);
    ASSERT_TRUE(Meet());
    EXPECT_TRUE(game.Until(hasWayBack, 9));
  };
  meet();
  const std::string match = theirs->Room()->name;
  game.world.backPressed();
  EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == "HomeScreen"; }, 3));
  EXPECT_EQ(host.host.matches.Find(game.Player().custId, match).status, "VOID");
  const auto forgetMeeting = [&] {
    theirs->LeaveRoom();
    game.Until([] { return false; }, 5);
    game.world.clock.Advance(600);
    host.host.rooms.Expire(host.host.Now());
  };
  forgetMeeting();

  meet();
  host.host.Change([&] {
    host.host.matches.Start(theirs->Me().userId, theirs->Room()->name, Json::object(), "en_GB",
                            host.host.Now());
  });
  game.world.backPressed();  // in the moment in which the other one has begun
  EXPECT_TRUE(IsInBattle(10)) << "going away would lose the match";
  forgetMeeting();

  Search(GameType::LEAGUE);
  ASSERT_TRUE(Join());
  EXPECT_FALSE(IsInBattle(19)) << "an invited guest may still choose a deck";
  EXPECT_TRUE(hasWayBack());
  EXPECT_TRUE(IsInBattle(25));
  EXPECT_TRUE(GameStaticData::gameConfig->isBotGame);
}

TEST_F(GameSearchTest, OpponentsWhoCantPlayEndNoSearch) {
  const auto third = OtherPlayer(host, game, folder.path / "third");
  Search(GameType::LEAGUE);
  for (MatchRooms* cheat : {theirs, third->rooms.get(), theirs, third->rooms.get()}) {
    theirs = cheat;
    ASSERT_TRUE(Join());
    theirs->SetProperties({{"deck", {"no card"}}});
    game.Until([&] { return theirs->Room()->players.size() == 1; }, 5);
    theirs->LeaveRoom();
  }
  EXPECT_TRUE(IsInBattle(60));
}

TEST_F(GameSearchTest, TheOlderScreenFindsABotAtOnceForOneMatchLonger) {
  Search(GameType::CASUAL, "OlderGameSearchScene");
  ASSERT_TRUE(IsInBattle(10));
  EXPECT_EQ(GameStaticData::gameConfig->gameType, GameType::BEGINNER);
  EXPECT_EQ(LoadingScreenController::ClockText(29), "");
  EXPECT_EQ(LoadingScreenController::ClockText(30), "0:30");
  EXPECT_EQ(LoadingScreenController::ClockText(3665), "1:05");
}

TEST_F(GameSearchTest, GoingBackLeavesNoRoomBehind) {
  Search(GameType::CASUAL);
  game.Until([&] { return game.world.Find("backButton") != nullptr; });
  const auto goBack = [&] {
    auto& search = *game.world.Find<LoadingScreenControllerV2>();
    search.BackPressed();
    search.BackPressed();  // before the next screen is there
  };
  for (const double seconds : {0.0, 0.3, 1.0, 3.0}) {  // also while the room is being made
    game.Until([] { return false; }, seconds);
    goBack();
    ASSERT_TRUE(game.Until([&] { return game.world.scenes.Active() == "HomeScreen"; }));
    EXPECT_FALSE(Join()) << seconds;
    theirs->LeaveRoom();
    Search(GameType::CASUAL);
    game.Until([&] { return game.world.scenes.Active() == "GameSearchScene"; });
  }
}

TEST_F(GameSearchTest, ADeviceThatSetsItsClockBackStillFindsAnOpponent) {
  Search(GameType::CASUAL);
  game.Until([&] { return game.services.rooms->Room() != nullptr; });
  game.world.clock.DriveByHand(game.world.clock.UtcNow() - 365 * 86'400'000LL);
  EXPECT_TRUE(IsInBattle(40));
}

TEST_F(GameSearchTest, TheEndOfAMatchLeavesTheNextOneAlone) {
  GameStaticData::gameConfig = std::make_shared<GameConfig>();
  GameStaticData::gameConfig->isPracticeGame = true;
  GameStaticData::gameOutcome = std::make_shared<GameOutcome>();
  game.world.scenes.Load("MatchResultScene");
  game.Until([] { return false; }, 1);
  Search(GameType::CASUAL);  // as after a friend's invitation
  EXPECT_TRUE(IsInBattle(40));
}

TEST_F(GameSearchTest, ALinkLeadsOutOfTheSearch) {
  Search(GameType::CASUAL);
  ASSERT_TRUE(game.Until([&] { return game.services.rooms->Room() != nullptr; }));
  game.world.scenes.Load("EventsScene");
  game.Until([] { return false; }, 1);
  EXPECT_EQ(game.services.rooms->Room(), nullptr) << "somebody would wait there";
  EXPECT_FALSE(GameStaticData::gameConfig);
  EXPECT_EQ(game.Player().custProfile.onlineV2, OnlineStatus::Online);

  AppStaticData::Get().appLoaded = true;
  Search(GameType::CASUAL);
  ASSERT_TRUE(game.Until([&] { return GameStaticData::gameConfig->mayHaveBegun; }, 40));
  game.services.links.Activate("https://cards.example/?pnAction=1&pnData=Events");
  EXPECT_TRUE(IsInBattle(10)) << "the match would be lost";
}

TEST_F(GameSearchTest, ADeckChoiceClosesWhenTheOtherPlayerHasLeftAlready) {
  game.world.scenes.Load("HomeScreen");
  game.Until([&] { return game.world.scenes.IsLoaded("HomeScreen"); });
  game.world.scenes.Load("FriendChallengeDecksScene", SceneMode::Add);
  game.Until([] { return false; }, 1);
  EXPECT_EQ(game.world.scenes.Active(), "HomeScreen");
}

TEST_F(GameSearchTest, ADeckChoiceClosesWhenThereIsNoWayBackToTheOtherPlayer) {
  game.world.scenes.Load("HomeScreen");
  DeckChoice::GiveFirstDeck();
  game.Until([&] { return game.Player().deck.has_value(); });
  for (const double seconds : {12, 3}) {
    MatchmakingManager::Instance()->CreateFriendRoom("challenge", {});
    game.Until([&] { return game.services.rooms->Room() != nullptr; });
    theirs->JoinRoom("challenge");
    game.Until([&] { return theirs->Room() != nullptr; });
    MatchmakingManager::Instance()->GoToDecks();
    game.Until([] { return false; }, 1);
    ASSERT_EQ(game.world.scenes.Active(), "FriendChallengeDecksScene");
    game.world.paused(true);
    if (seconds < 10) theirs->LeaveRoom();
    game.Until([] { return false; }, seconds);
    game.world.paused(false);
    game.Until([] { return false; }, 2);
    EXPECT_EQ(game.world.scenes.Active(), "HomeScreen") << seconds;
    EXPECT_TRUE(seconds < 10 ? game.world.Find<BasicPopupController>() != nullptr
                             : game.world.Find<ErrorView>() != nullptr);
    theirs->LeaveRoom();
  }
}

TEST_F(GameSearchTest, AFriendsBattleComesAfterWhatWasAskedForAndOverWhatWasRead) {
  const Scenes& scenes = game.world.scenes;
  game.world.scenes.Load("HomeScreen");
  DeckChoice::GiveFirstDeck();
  game.Until([&] { return scenes.IsLoaded("HomeScreen") && game.Player().deck; });
  BasicPopupController::Tell("Your chances", "Common: 68%");
  GameStaticData::gameConfig = std::make_shared<GameConfig>();
  std::optional<LoadingView> loading(std::in_place);
  MatchmakingManager::Instance()->GoToDecks();
  for (const char* answer : {"what was bought", "and its pack"}) {
    game.Until([] { return false; }, 1);
    EXPECT_EQ(scenes.Active(), "HomeScreen") << answer;
    loading.reset();
    game.world.Step(0.02);
    loading.emplace();
  }
  loading.reset();
  EXPECT_TRUE(game.Until([&] { return scenes.Active() == "FriendChallengeDecksScene"; }));
  EXPECT_FALSE(AppStaticData::Get().activePopup);
  for (const bool paused : {true, false}) game.world.paused(paused);
  game.Until([] { return false; }, 1);
  EXPECT_EQ(game.Player().custProfile.onlineV2, OnlineStatus::Busy) << "other friends would ask";
}

// They have no deck when they sign in.
TEST_F(GameSearchTest, NewPlayersAreInvitedInTheirFirstSession) {
  game.world.scenes.Load("HomeScreen");
  DeckChoice::GiveFirstDeck();
  const Customer& me = game.Player();
  ASSERT_TRUE(game.Until([&] { return me.deck && MatchmakingManager::Instance()->HasRoomList(); }));
  const Json room = {{"gameType", "LEAGUE"},
                     {"custId", theirs->Me().userId},
                     {"C0", me.leagueEloRating},
                     {"C1", me.deck->GetStrength()},
                     {"C2", me.custProfile.level}};
  theirs->CreateRoom("", {.properties = room, .lobbyProperties = {"gameType", "custId", "C0", "C1", "C2"}});
  EXPECT_TRUE(game.Until([&] { return game.world.Find<LeagueGameNotification>() != nullptr; }, 10));
}

TEST_F(GameSearchTest, WhoeverTakesUpAnInvitationIsInARoomOnlyWithTheWayToTheMatch) {
  game.world.scenes.Load("HomeScreen");
  theirs->CreateRoom("league", {});
  game.Until([&] { return theirs->Room() && game.services.rooms->InLobby(); });
  const auto accept = [&](const std::string& room) -> LeagueGameNotification& {
    auto& offer =
        CanvasOverlay::Instance()->Open<LeagueGameNotification>("Notifications/LeagueGameNotification");
    offer.Offer(room, theirs->Me().userId, std::string(100'000, 'A'));
    game.Until([] { return false; }, 1);
    offer.object().Find("acceptButton")->Get<Button>()->Click();
    return offer;
  };
  accept("league").object().Destroy();  // a screen that shows no invitations has opened
  game.Until([] { return false; }, 3);
  EXPECT_EQ(theirs->Room()->players.size(), 1u);
  EXPECT_FALSE(GameStaticData::gameConfig);

  accept("gone");
  game.Until([] { return false; }, 5);
  EXPECT_FALSE(GameStaticData::gameConfig) << "the next search would wait for that room";

  accept("league");
  GameStaticData::gameConfig = std::make_shared<GameConfig>();  // another mode is faster
  game.Until([] { return false; }, 3);
  EXPECT_EQ(game.services.rooms->Room(), nullptr);
  EXPECT_EQ(GameStaticData::gameConfig->gameID, "");
}

TEST_F(GameSearchTest, AnInvitationGoesOutAnewAfterATunnel) {
  const auto isInvited = [&] { return !host.Read("friend_challenges/" + theirs->Me().userId).is_null(); };
  const auto setPresence = [&](OnlineStatus status) {
    host.host.Change([&] {
      host.host.database.Write(DataPath("cust_profiles/" + theirs->Me().userId + "/onlineV2"),
                               static_cast<int>(status), host.now);
    });
  };
  setPresence(OnlineStatus::Online);
  FriendChallengePopup::Open({.custId = theirs->Me().userId, .nickname = "Ada"}, TQFriendChallenge::Casual,
                             {});
  ASSERT_TRUE(game.Until(isInvited, 5));
  // While nothing is asked for, only the lines themselves tell that they have broken.
  for (const std::string& line : host.host.database.connections.Of(game.services.signIn.Account()->uid))
    host.host.Disconnect(line);
  ASSERT_FALSE(isInvited());
  EXPECT_TRUE(game.Until([&] { return isInvited() && game.services.rooms->Room(); }, 20));

  game.services.network->faults.offline = true;
  ASSERT_FALSE(game.Until([] { return false; }, 60));
  ASSERT_FALSE(isInvited());
  game.services.network->faults.offline = false;
  EXPECT_TRUE(game.Until([&] { return isInvited() && game.services.rooms->Room(); }, 20));

  setPresence(OnlineStatus::Offline);  // his game was killed
  EXPECT_TRUE(game.Until([&] { return !isInvited() && !game.world.Find<FriendChallengePopup>(); }, 20));
}

TEST_F(GameSearchTest, ALineThatBreaksAsAFriendAcceptsKeepsNobodyApart) {
  const std::string he = theirs->Me().userId;
  // In the moment in which the operator has seen both, and this device hasn't heard of it.
  const auto meets = [&](const std::string& room) {
    const bool hasMet = game.Until([&] { return host.host.rooms.Record(room).has_value(); }, 5);
    game.services.network->faults.offline = true;
    game.Until([] { return false; }, 2);
    game.services.network->faults.offline = false;
    return hasMet && game.Until([&] { return game.world.scenes.Active() == "FriendChallengeDecksScene"; }, 9);
  };
  const auto arePair = [&] { return theirs->Room() && theirs->Room()->players.size() == 2; };
  AppStaticData::Get().appLoaded = true;
  game.world.scenes.Load("HomeScreen");
  DeckChoice::GiveFirstDeck();
  game.Until([&] { return game.Player().deck.has_value(); });
  FriendChallengePopup::Open({.custId = he, .nickname = "Ada"}, TQFriendChallenge::Casual, {});
  ASSERT_TRUE(game.Until([&] { return game.services.rooms->Room() != nullptr; }, 5));
  const std::string room = game.services.rooms->Room()->name;
  theirs->JoinRoom(room);
  EXPECT_TRUE(meets(room)) << "he has come";
  EXPECT_TRUE(arePair());

  theirs->LeaveRoom();
  ASSERT_TRUE(game.Until([&] { return game.world.scenes.Active() == "HomeScreen"; }));
  theirs->CreateRoom("answer", {.playerTtl = 10'000});
  const DataPath place("friend_challenges/" + game.Player().custId + "/answer");
  const auto write = [&](const Json& invitation) {
    host.host.Change([&] { host.host.database.Write(place, invitation, host.now); });
  };
  write({{"nickname", "Ada"}, {"custId", he}, {"customRules", nullptr}});
  ASSERT_TRUE(game.Until([&] { return game.world.Find<FriendChallengeRecievedPopup>(); }, 5));
  game.world.Find<FriendChallengeRecievedPopup>()->AcceptButtonPressed();
  ASSERT_TRUE(game.Until([&] { return host.host.rooms.Record("answer").has_value(); }, 5));
  write(nullptr);  // he goes on
  EXPECT_TRUE(meets("answer"));
  EXPECT_TRUE(arePair());
}

TEST_F(GameSearchTest, NoFriendWaitsWhoHasAcceptedInTheMomentOfGoingAway) {
  const auto beAccepted = [&] {
    game.world.scenes.Load("HomeScreen");
    game.Until([] { return false; }, 1);
    FriendChallengePopup::Open({.custId = theirs->Me().userId, .nickname = "Ada"}, TQFriendChallenge::Casual,
                               {});
    game.Until([&] { return game.services.rooms->Room() != nullptr; }, 5);
    EXPECT_FALSE(CanvasOverlay::Instance()->CanShowLeagueNotifications()) << "it would end the friend's";
    theirs->JoinRoom(game.services.rooms->Room()->name);
    ASSERT_TRUE(game.Until([&] { return game.world.Find("acceptedObject"); }, 5));
  };
  beAccepted();
  game.services.links.Activate("https://cards.example/?pnAction=1&pnData=Events");
  EXPECT_TRUE(game.Until([&] { return theirs->Room()->players.size() == 1; }, 5));
  theirs->LeaveRoom();

  DeckChoice::GiveFirstDeck();
  beAccepted();
  game.world.backPressed();
  FriendChallengeRecievedPopup::Open({.id = "third", .custId = "7", .opponentCustId = game.Player().custId});
  EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == "FriendChallengeDecksScene"; }, 5));
  game.Until([] { return false; }, 1);
  EXPECT_EQ(game.Player().custProfile.onlineV2, OnlineStatus::Busy) << "others would ask, too";
}

TEST_F(GameSearchTest, AnInvitationEndsWithTheSignOut) {
  FriendChallengePopup::Open({.custId = theirs->Me().userId, .nickname = "Ada"}, TQFriendChallenge::Casual,
                             {});
  ASSERT_TRUE(game.Until([&] { return game.services.rooms->Room() != nullptr; }));
  game.manager.ClearForLogout();
  game.Until([] { return false; }, 2);
  EXPECT_EQ(game.world.Find<FriendChallengePopup>(), nullptr);
}

TEST_F(GameSearchTest, ALostConnectionDelaysTheMatchAndALongOneEndsTheSearch) {
  bool& offline = game.services.network->faults.offline;
  const auto lose = [&] {
    Search(GameType::CASUAL);
    game.Until([&] { return game.services.rooms->Room() != nullptr; });
    offline = true;
  };
  lose();
  EXPECT_FALSE(IsInBattle(60));
  offline = false;
  EXPECT_FALSE(IsInBattle(40)) << "nobody looks any more";
  lose();
  EXPECT_FALSE(IsInBattle(25));
  game.world.backPressed();
  EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == "HomeScreen"; }))
      << "the way back is there";
  offline = false;
  EXPECT_FALSE(IsInBattle(40));
  lose();
  EXPECT_FALSE(IsInBattle(25));
  offline = false;
  EXPECT_TRUE(IsInBattle(40));
}

TEST_F(GameSearchTest, ALineThatBreaksForAMomentLosesNoFriend) {
  const auto isInside = [&] { return game.services.rooms->Room() != nullptr; };
  DeckChoice::GiveFirstDeck();
  for (const double seconds : {0.0, 2.0}) {  // while the screen still asks for new cards, and later
    MatchmakingManager::Instance()->CreateFriendRoom("challenge", {});
    ASSERT_TRUE(game.Until([&] { return isInside() && game.Player().deck; }, 5));
    theirs->JoinRoom("challenge");
    game.Until([] { return false; }, 1);
    game.world.scenes.Load("GameSearchScene");  // where he is waited for
    game.Until([] { return false; }, seconds);
    game.services.network->faults.offline = true;
    game.Until([] { return false; }, 7);
    ASSERT_FALSE(isInside());
    game.services.network->faults = {.delay = 5, .only = "modifiedAfter"};
    EXPECT_TRUE(game.Until(isInside, 3)) << seconds;
    theirs->LeaveRoom();
    game.Until([&] { return game.world.scenes.Active() == "HomeScreen"; }, 20);
  }
}

TEST_F(GameSearchTest, WhoseCardAFriendTakesMeanwhileReadsWhyThereIsNoMatch) {
  Search(GameType::EVENT);
  ASSERT_TRUE(Join());
  const std::string& me = game.Player().custId;
  const int card = game.Player().deck->cards.front();
  host.host.Change([&] {
    const int copies = host.host.ownership.Cards(me, card).count;
    host.host.ownership.ChangeCards(me, card, {.count = -copies}, host.host.Now());
  });
  theirs->SetProperties({{"deck", game.Player().deck->DeckCodes()}, {"nickname", "Ada"}});
  EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == "HomeScreen"; }, 30));
  const ErrorView* told = game.world.Find<ErrorView>();
  ASSERT_TRUE(told);
  EXPECT_EQ(told->object().GetInChildren<Text>()->GetText(),
            "This deck needs more cards before it can play.");
}

TEST_F(GameSearchTest, AStartWithoutAnAnswerHoldsNobodyAndTroublesNoOtherMatch) {
  NetworkFaults& faults = game.services.network->faults;
  faults = {.delay = 1000, .only = "battle/start"};
  Search(GameType::CASUAL);
  const auto mayGoBack = [&] { return game.world.Find("backButton") != nullptr; };
  ASSERT_TRUE(game.Until(mayGoBack, 5));
  ASSERT_TRUE(game.Until([&] { return !mayGoBack(); }, 30)) << "it begins";
  faults.only = "battle/";  // nor to the question whether it may end
  for (int press = 0; press < 2; press++) {
    ASSERT_TRUE(game.Until(mayGoBack, 10)) << press;
    game.Until([] { return false; }, 0.5);
    game.world.backPressed();
  }
  ASSERT_TRUE(game.Until([&] { return game.world.scenes.Active() == "HomeScreen"; }));

  faults = {.lostAnswers = 5, .only = "battle/start"};
  Search(GameType::CASUAL);
  ASSERT_TRUE(IsInBattle(90));
  EXPECT_EQ(game.world.Find("ErrorView"), nullptr);
}

// The line breaks for two seconds, a tenth of a second later each time.
struct BrokenLineTest : GameSearchTest, testing::WithParamInterface<int> {
  std::string open;  // the room in which the other one is awaited

  BrokenLineTest() {
    theirs->roomListChanged.Add([this](const std::vector<RoomInfo>& rooms) {
      for (const RoomInfo& room : rooms) open = room.removed ? "" : room.name;
    });
    theirs->joinedRoom.Add([this] { theirs->SetProperties({{"deck", game.Player().deck->DeckCodes()}}); });
  }
  // What the other player's game does.
  void Play() {
    if (const MatchRoom* room = theirs->Room()) {
      const bool isHost = theirs->LocalPlayer()->IsHost();
      const RoomPlayer* player = room->Find(isHost ? 2 : 1);
      if (player && player->properties.contains(isHost ? "deck" : "gameState")) BeginForThem();
    } else if (!theirs->InLobby()) {
      theirs->JoinLobby();
    } else if (!open.empty()) {
      theirs->JoinRoom(std::exchange(open, ""));
    }
  }
  bool Meet(const std::function<void()>& go = [] {}) {
    const double breaks = game.world.clock.time + 0.1 * GetParam();
    const auto isInBattle = [&] {
      const double past = game.world.clock.time - breaks;
      game.services.network->faults.offline = past >= 0 && past < 2;
      Play();
      go();
      return game.world.scenes.IsLoaded("GameScene");
    };
    return game.Until(isInBattle, 20);
  }
};

TEST_P(BrokenLineTest, TwoWhoSearchMeetAllTheSame) {
  Search(GameType::EVENT);
  EXPECT_TRUE(Meet());
}

TEST_P(BrokenLineTest, FriendsMeetAllTheSame) {
  DeckChoice::GiveFirstDeck();
  MatchmakingManager::Instance()->CreateFriendRoom("challenge", {});
  ASSERT_TRUE(game.Until([&] { return game.services.rooms->Room() && game.Player().deck; }, 5));
  theirs->JoinRoom("challenge");
  ASSERT_TRUE(game.Until([&] { return game.services.rooms->Room()->players.size() == 2; }, 5));
  game.world.scenes.Load("GameSearchScene");
  EXPECT_TRUE(Meet());
}

TEST_P(BrokenLineTest, WhoeverAcceptsAFriendsBattleMeetsThemAllTheSame) {
  DeckChoice::GiveFirstDeck();
  ASSERT_TRUE(game.Until([&] { return game.Player().deck.has_value(); }, 5));
  theirs->CreateRoom("challenge", {.isVisible = false, .playerTtl = 10'000, .emptyRoomTtl = 10'000});
  ASSERT_TRUE(game.Until([&] { return theirs->Room() != nullptr; }, 5));
  theirs->SetProperties({{"rules", JsonText(ToJson(LeagueRules()))}});
  const Answer<std::string> problem = MatchmakingManager::Instance()->JoinFriendRoom("challenge", {});
  EXPECT_TRUE(Meet([&, isOnTheWay = false]() mutable {
    if (problem.Ready() && !std::exchange(isOnTheWay, true)) game.world.scenes.Load("GameSearchScene");
  })) << (problem.Ready() ? problem.Value() : "no answer");
}

INSTANTIATE_TEST_SUITE_P(AnyMoment, BrokenLineTest, testing::Range(0, 24));

}  // namespace
