#include "battle/engine/live/MatchReferee.h"
#include "tests/battle/engine/LiveDevices.h"

namespace {

void ExpectAgreement(LiveMatch& match) {
  match.PlayToTheEnd();
  ASSERT_TRUE(match.IsOver());
  ASSERT_EQ(match.host.scoredTurns, match.guest.scoredTurns);
  ASSERT_EQ(match.host.errors, std::vector<std::string>());
  ASSERT_EQ(match.guest.errors, std::vector<std::string>());
  const bool hostWon = match.host.outcome->gameWon;
  ASSERT_EQ(match.host.End(), hostWon ? "won STANDARD" : "lost STANDARD");
  ASSERT_EQ(match.guest.End(), hostWon ? "lost STANDARD" : "won STANDARD");
}

void ExpectBothDevicesToAgree(const TestCatalogue& catalogue, uint64_t matches,
                              bool connectionsBreak = false) {
  for (uint64_t seed = 1; seed <= matches; seed++) {
    SCOPED_TRACE(seed);
    LiveMatch match(catalogue, seed);
    match.connectionsBreak = connectionsBreak;
    ASSERT_NO_FATAL_FAILURE(ExpectAgreement(match));
    ASSERT_GE(match.host.scoredTurns.size(), 9u);
  }
}

TEST(LiveMatch, BothDevicesReachTheSameState) { ExpectBothDevicesToAgree(TestCatalogue::FromContent(), 30); }
TEST(LiveMatch, EvenWithTheTrickiestAbilities) { ExpectBothDevicesToAgree(TrickyCatalogue(), 20); }
TEST(LiveMatch, EvenWhenConnectionsBreakAllTheTime) {
  ExpectBothDevicesToAgree(TestCatalogue::FromContent(), 20, true);
}

// Both use all their time, both go through tunnels, and somebody asks all the time how the match stands.
TEST(LiveMatch, NoTunnelOfThirteenSecondsIsTooLong) {
  const TestCatalogue catalogue = TestCatalogue::FromContent();
  for (uint64_t seed = 1; seed <= 8; seed++) {
    SCOPED_TRACE(seed);
    Random random(seed);
    LiveMatch match(catalogue, seed);
    match.Begin();
    std::map<LiveDevice*, int> tunnels = {{&match.host, 0}, {&match.guest, 0}};  // the frame of the next one
    for (int frame = 1; !match.host.match->gameOver && !match.guest.match->gameOver; frame++) {
      match.clock.Advance(0.1);
      for (auto& [device, tunnel] : tunnels) {
        if (frame > tunnel + 130) tunnel = frame + random.Int(200, 600);
        device->rooms->offline = frame >= tunnel;
        if (frame == tunnel) device->rooms->LoseConnection(DisconnectCause::ConnectionLost);
        device->Frame();
        GameMaster& game = *device->match;
        if (game.DragEnabled() && game.myPlayerValues.CardsInPlay().empty())
          for (GameCard* card : game.myPlayerValues.CardsInHand())
            game.PlaceCard(*card, CardInPlaySlot::LEFT);
      }
      ASSERT_FALSE(MatchJudge(match.Record(), match.clock.UtcNow()).IsOver()) << frame;
    }
  }
}

TEST(LiveMatch, ByAnyRules) {
  const TestCatalogue tricky = TrickyCatalogue(), equal = EqualCards();
  for (uint64_t seed = 1; seed <= 40; seed++) {
    SCOPED_TRACE(seed);
    Random random(seed);
    LiveMatch match(seed % 2 ? equal : tricky, seed);
    match.connectionsBreak = true;
    match.rules = AnyRules(random, seed % 2 == 1);
    ASSERT_NO_FATAL_FAILURE(ExpectAgreement(match));
  }
}

TEST(LiveMatch, AGameThatWasKilledTakesItUpAgain) {
  const TestCatalogue catalogue = TrickyCatalogue();
  for (uint64_t seed = 1; seed <= 20; seed++) {
    SCOPED_TRACE(seed);
    LiveMatch match(catalogue, seed);
    LeagueRules known;  // of the season that was over when the match began
    known.numberOfTurns = 1;
    match.host.rooms->SetProperties({{"rules", JsonText(ToJson(known))}});
    match.Begin();
    Random random(seed);
    for (int kills = 0; kills < 4; kills++) {
      for (int frame = random.Int(20, 150); frame > 0 && !match.host.match->gameOver; frame--) match.Frame();
      LiveDevice& device = random.Index(2) == 0 ? match.host : match.guest;
      if (!match.host.match->gameOver && !match.guest.match->gameOver && !device.kept.is_null())
        match.Kill(device);
    }
    match.PlayToTheEnd();
    const bool hostWon = match.host.outcome->gameWon;
    ASSERT_EQ(match.host.End(), hostWon ? "won STANDARD" : "lost STANDARD");
    ASSERT_EQ(match.guest.End(), hostWon ? "lost STANDARD" : "won STANDARD");
    for (const auto& [turn, description] :
         match.host.scoredTurns)  // a replayed one may have been seen by nobody
      if (match.guest.scoredTurns.contains(turn)) ASSERT_EQ(match.guest.scoredTurns[turn], description);
    ASSERT_EQ(match.host.errors, std::vector<std::string>());
    ASSERT_EQ(match.guest.errors, std::vector<std::string>());
  }
}

TEST(LiveMatch, AGameThatWasKilledInATunnelBeforeTheTableTakesItUpAgain) {
  const TestCatalogue catalogue = TestCatalogue::FromContent();
  for (const bool isHost : {true, false}) {
    SCOPED_TRACE(isHost);
    LiveMatch match(catalogue, 1);
    LiveDevice& device = isHost ? match.host : match.guest;
    device.rooms->silent = true;
    match.Begin();
    for (int frame = 0; frame < 10; frame++) match.Frame();
    match.Kill(device);
    ExpectAgreement(match);
  }
}

class LiveMatchEnds : public testing::Test {
 protected:
  const TestCatalogue catalogue = TestCatalogue::FromContent();
  LiveMatch match{catalogue, 1};

  // What happens to the host while the guest does `each` before every frame.
  std::string HostsEnd(double seconds, const std::function<void()>& each = {}) {
    for (int frame = 0; frame < seconds * 10 && !match.host.match->gameOver; frame++) {
      match.clock.Advance(0.1);
      if (each) each();
      match.host.Frame();
    }
    return match.host.End();
  }
};

TEST_F(LiveMatchEnds, WhoeverBecameReadyWhileAwayIsReadyAfterTheReturn) {
  match.BeginPlaying();
  match.guest.rooms->LoseConnection(DisconnectCause::ConnectionLost);
  // That message got lost, and the player thinks for a while.
  match.host.opponentData->turnData["0-0"].ready = match.host.match->opponentReadyToStartTurn = false;
  for (int frame = 0; frame < 30; frame++) {
    match.clock.Advance(0.1);
    match.guest.Frame();
    match.host.Frame();
  }
  EXPECT_TRUE(match.host.match->opponentReadyToStartTurn);
}

TEST_F(LiveMatchEnds, SilenceAndAbsenceLoseAfterTheWait) {
  match.BeginPlaying();
  EXPECT_EQ(HostsEnd(14), "");  // silent
  match.guest.link->SendTaunt("hello");
  EXPECT_EQ(HostsEnd(14), "");
  EXPECT_EQ(match.host.taunt, "hello");
  EXPECT_EQ(HostsEnd(2), "won TIMEOUT");
  match.guest.Frame();  // asleep all the time
  EXPECT_EQ(match.guest.End(), "lost TIMEOUT");

  LiveMatch other(catalogue, 2);
  other.BeginPlaying();
  other.guest.link->Pause(true);
  for (int frame = 0; frame < 160; frame++) {
    if (frame == 149) EXPECT_EQ(other.host.End(), "");
    other.clock.Advance(0.1);
    other.host.Frame();
    other.host.match->PlayCards();
    if (frame == 20) EXPECT_EQ(other.host.waiting, "OPPONENT RECONNECTING...");
  }
  EXPECT_EQ(other.host.End(), "won TIMEOUT");
  EXPECT_EQ(other.host.waiting, "");
}

TEST_F(LiveMatchEnds, NobodyLosesByASignOfLifeThatCrossesTheQuestion) {
  match.BeginPlaying();
  match.guest.link->SendTaunt("hello");
  EXPECT_EQ(HostsEnd(14.9), "");
  match.guest.link->SendTaunt("late");  // not told to the host yet
  match.clock.Advance(0.5);
  match.host.match->Update();
  EXPECT_EQ(match.host.End(), "");
  EXPECT_EQ(HostsEnd(14), "");
  EXPECT_EQ(HostsEnd(4), "won TIMEOUT");
}

TEST_F(LiveMatchEnds, EachTunnelCountsByItself) {
  match.BeginPlaying();
  for (int frame = 0; frame < 450; frame++) {
    match.guest.rooms->offline = frame % 150 < 130;
    if (frame % 150 == 0) match.guest.rooms->LoseConnection(DisconnectCause::ConnectionLost);
    match.clock.Advance(0.1);
    for (LiveDevice* device : {&match.host, &match.guest}) device->Frame();
  }
  EXPECT_EQ(match.host.End() + match.guest.End(), "");
}

// However fast the player lets the cards count: whoever ends the match without the last move loses it.
TEST_F(LiveMatchEnds, AHurryLeavesASilentLineItsTime) {
  match.BeginPlaying();
  match.host.rooms->silent = true;
  match.clock.scale = 3;
  EXPECT_EQ(HostsEnd(12), "");
  EXPECT_FALSE(match.host.link->IsHeard());
  EXPECT_EQ(HostsEnd(2), "");
  EXPECT_TRUE(match.host.link->IsHeard());
}

// The guest, whose match has ended in a tunnel, never said how.
TEST_F(LiveMatchEnds, ALineThatBreaksAllTheTimeKeepsNobodyFromTheResult) {
  match.BeginPlaying();
  RoutineScheduler lastRound(match.clock);
  lastRound.Start(match.host.link->ValidateRound(4, true, true));
  const auto breakOften = [&, frame = 0]() mutable {
    if (++frame % 50 == 0) match.host.rooms->LoseConnection(DisconnectCause::ConnectionLost);
    lastRound.Step();
  };
  EXPECT_EQ(HostsEnd(5, breakOften), "");
  EXPECT_EQ(HostsEnd(5, breakOften), "won STANDARD");
}

TEST_F(LiveMatchEnds, LyingDoesNotWin) {
  match.BeginPlaying();
  MatchRooms& liar = *match.guest.rooms;
  const auto& deck = match.guest.match->myDeckCodes;
  const GameCard& drawn = *match.host.match->opponentPlayerValues.FindCard(deck[0]);
  const CardPositionCodes honest = match.guest.match->myPlayerValues.NetworkCardData();
  const auto place = [&](const CardPositionCodes& places) {
    CardPositionCodes cards = honest;
    for (const auto& [code, where] : places) cards[code] = where;
    liar.SetProperties(
        {{"turnData", {{"0-0", {{"cards", ToJson(cards)}}}}}, {"deck", {"SUN"}}, {"custId", "100"}});
    match.host.Frame();
  };
  place({{deck[0], 11}});
  EXPECT_EQ(drawn.position, CardPosition::IN_PLAY);
  EXPECT_EQ(match.host.opponentData->deck.size(), 18u);

  liar.SetProperties({{"gameState", {{"timeoutWin", true}}}});
  match.host.Frame();
  EXPECT_EQ(match.host.End(), "won TIMEOUT");
}

// However late the player has ended the own turn.
TEST_F(LiveMatchEnds, StallingLosesSoonAfterTheTurn) {
  match.BeginPlaying();
  const auto stay = [&] {
    match.guest.rooms->SetProperties({{"heartbeat", true}, {"gameState", {{"gameComplete", true}}}});
  };
  EXPECT_EQ(HostsEnd(25, stay), "");
  match.host.match->PlayCards();
  EXPECT_EQ(HostsEnd(35, stay), "");
  EXPECT_EQ(HostsEnd(15, stay), "won TIMEOUT");
}

TEST_F(LiveMatchEnds, AGameKilledLateInTheTurnGoesOnWithItsCardsAndItsClock) {
  match.BeginPlaying();
  const auto wait = [&] {
    match.guest.rooms->Poll();
    match.guest.rooms->SetProperties({{"heartbeat", true}});
  };
  for (GameCard* card : match.host.match->myPlayerValues.CardsInHand())
    match.host.match->PlaceCard(*card, CardInPlaySlot::MIDDLE);
  EXPECT_EQ(HostsEnd(20, wait), "");
  match.Kill(match.host);
  int seconds = 0;
  for (; !match.host.match->takenTurn && seconds < 60; seconds++) ASSERT_EQ(HostsEnd(1, wait), "");
  EXPECT_LT(seconds, 30);
  EXPECT_EQ(match.host.match->myPlayerValues.CardsInPlay().size(), 1u);
}

TEST_F(LiveMatchEnds, AGameKilledAsTheOtherOneLeavesPlaysNoTurnAgainstNobody) {
  match.BeginPlaying();
  match.guest.rooms->LeaveRoom();
  match.Kill(match.host);
  EXPECT_EQ(HostsEnd(4), "won TIMEOUT");
}

TEST_F(LiveMatchEnds, AGameKilledAfterATunnelStandsByTheTurnThatItEndedThere) {
  match.BeginPlaying();
  match.guest.match->PlayCards();
  match.host.Frame();
  match.host.rooms->silent = true;
  GameMaster& game = *match.host.match;
  for (GameCard* card : game.myPlayerValues.CardsInHand()) game.PlaceCard(*card, CardInPlaySlot::LEFT);
  game.PlayCards();
  ASSERT_EQ(HostsEnd(5), "");
  const Json placed = ToJson(match.host.playerData->turnData["0-0"].cards);
  ASSERT_TRUE(match.host.playerData->turnData.contains("0-1"));
  match.Kill(match.host);
  EXPECT_EQ(HostsEnd(5), "");
  match.guest.Frame();
  EXPECT_EQ(ToJson(match.guest.opponentData->turnData["0-0"].cards), placed);
}

// The other one never gets ready, and comes and goes; then the player's last word is stuck in a tunnel.
TEST_F(LiveMatchEnds, NobodyLosesWhileTheOwnClockRuns) {
  match.Begin();
  Json cards = Json::object();
  for (const std::string& code : match.guest.playerData->deck) cards[code] = cards.size() < 5 ? 2 : 1;
  MatchRooms& rooms = *match.guest.rooms;
  rooms.SetProperties({{"turnData", {{"0-0", {{"cards", cards}}}}}});
  int frame = 0;
  const auto comeAndGo = [&] {
    if (++frame % 220 == 90) rooms.Disconnect();
    if (frame % 220 == 0) rooms.ReconnectAndRejoin();
    rooms.Poll();
    rooms.SetProperties({{"heartbeat", true}});
  };
  while (!match.host.match->takenTurn) ASSERT_EQ(HostsEnd(0.1, comeAndGo), "");
  match.host.rooms->offline = true;
  match.host.rooms->LoseConnection(DisconnectCause::ConnectionLost);
  EXPECT_EQ(HostsEnd(13, comeAndGo), "");
  EXPECT_FALSE(MatchJudge(match.Record(), match.clock.UtcNow()).IsOver());
}

// Both play no card, or the host plays one in the first round only.
TEST_F(LiveMatchEnds, AfterAllTurnsWhoeverIsAheadHasWon) {
  for (const bool hostPlays : {false, true}) {
    LiveMatch other(catalogue, 1);
    other.Begin();
    for (LiveDevice* device : {&other.host, &other.guest})
      device->hasWon = [&other, device] { return other.HostHasWon(*device); };
    for (int frame = 0; frame < 2000 && !other.IsOver(); frame++) {
      other.clock.Advance(1);
      for (LiveDevice* device : {&other.host, &other.guest}) {
        device->Frame();
        GameMaster& game = *device->match;
        if (!game.DragEnabled()) continue;
        if (hostPlays && game.host && game.roundNumber == 0)
          for (GameCard* card : game.myPlayerValues.CardsInHand())
            game.PlaceCard(*card, CardInPlaySlot::LEFT);
        game.PlayCards();
      }
    }
    EXPECT_EQ(other.host.End() + ", " + other.guest.End(),
              hostPlays ? "won STANDARD, lost STANDARD" : "void LK_DRAW, void LK_DRAW");
    EXPECT_EQ(other.HostHasWon(other.guest), hostPlays ? std::optional(true) : std::nullopt);
  }
}

TEST_F(LiveMatchEnds, ADeckOfFewCardsIsNotPlayed) {
  match.guest.playerData->deck.resize(5);
  match.Begin();
  EXPECT_EQ(match.host.End(), "void LK_VOID_SETUP");
}

TEST_F(LiveMatchEnds, AnOpponentWhoNeverComesIsNotAwaitedForEver) {
  match.Draw();
  *match.host.opponentData = *match.guest.playerData;
  match.host.Create(catalogue, match.clock, 1);
  match.host.match->SetupGame();
  const auto stay = [&] { match.guest.rooms->SetProperties({{"heartbeat", true}}); };
  EXPECT_EQ(HostsEnd(40, stay), "");
  EXPECT_EQ(match.host.waiting, "OPPONENT LOADING GAME");
  EXPECT_EQ(HostsEnd(10, stay), "won TIMEOUT");
}

// Or the guest could draw only when the match has waited for the first turn for too long.
TEST_F(LiveMatchEnds, NoHostKeepsTheArenasBack) {
  match.Draw();
  *match.guest.opponentData = *match.host.playerData;
  match.guest.opponentData->roundOrder.clear();
  match.guest.Create(catalogue, match.clock, 1);
  match.guest.match->SetupGame();
  match.host.rooms->SetProperties({{"gameState", {{"ready", true}}}});
  for (int frame = 0; frame < 10; frame++) {
    match.clock.Advance(0.1);
    match.guest.Frame();
  }
  EXPECT_FALSE(match.Record().guest.said.turnData.empty());
}

TEST_F(LiveMatchEnds, AnOpponentWhoHasLeftIsNotAwaited) {
  match.Draw();
  match.guest.rooms->LeaveRoom();
  match.host.rooms->Poll();
  match.Begin();
  EXPECT_EQ(HostsEnd(1), "won TIMEOUT");
}

TEST_F(LiveMatchEnds, ConcedingEndsBothSides) {
  match.BeginPlaying();
  match.guest.match->LeaveGameButtonPressed();
  EXPECT_EQ(HostsEnd(1), "won CONCEDE");
  EXPECT_EQ(match.guest.End(), "lost CONCEDE");
}

TEST_F(LiveMatchEnds, WhoeverIsKilledAndComesBackAfterTheEndIsToldOfIt) {
  match.BeginPlaying();
  match.guest.match->LeaveGameButtonPressed();
  match.Kill(match.host);
  EXPECT_EQ(match.host.End(), "won CONCEDE");
}

TEST_F(LiveMatchEnds, WhoCantConnectAnyMoreHasLost) {
  match.BeginPlaying();
  match.host.rooms->offline = true;
  match.host.rooms->LoseConnection(DisconnectCause::ConnectionLost);
  EXPECT_EQ(HostsEnd(25), "");
  EXPECT_EQ(match.host.waiting, "RECONNECTING...");
  EXPECT_EQ(HostsEnd(10), "lost TIMEOUT");
}

TEST_F(LiveMatchEnds, TheBackendDecidesWhenTheRoomIsGone) {
  const std::pair<std::optional<BattleStatusResponse>, std::string> cases[] = {
      {BattleStatusResponse{.status = "COMPLETED", .hostId = "100", .hostWon = true}, "won TIMEOUT"},
      {BattleStatusResponse{.status = "COMPLETED", .hostId = "100", .guestWon = true}, "lost TIMEOUT"},
      {BattleStatusResponse{.status = "VOID"}, "void LK_VOID_CONNECTION"},
      {BattleStatusResponse{.status = "ACTIVE"}, "void LK_VOID_CONNECTION"},
      {std::nullopt, "void LK_VOID_CONNECTION"}};
  for (const auto& [status, end] : cases) {
    LiveMatch other(catalogue, 3);
    other.BeginPlaying();
    other.host.status = status;
    for (LiveDevice* device : {&other.host, &other.guest}) device->link->Pause(true);
    other.clock.Advance(20);
    other.host.link->Pause(false);
    other.host.Frame();
    EXPECT_EQ(other.host.End(), end);
  }
}

// Both play on to the second round: the fair one as well as possible, the other one without any card.
class FoulPlay : public testing::Test {
 protected:
  const TestCatalogue catalogue = TestCatalogue::FromContent();
  std::unique_ptr<LiveMatch> match;
  LiveDevice *fair = nullptr, *foul = nullptr;
  bool isHostFoul = false;

  void BeginSecondRound(bool byHost) {
    isHostFoul = byHost;
    match = std::make_unique<LiveMatch>(catalogue, 7);
    match->rules.startingEnergy = match->rules.energyPerTurn = 1;
    fair = byHost ? &match->guest : &match->host;
    foul = byHost ? &match->host : &match->guest;
    fair->hasWon = [this] { return HasFairWon(*fair); };
    match->Begin();
    const auto isPlacing = [](const LiveDevice* device) {
      return device->match->roundNumber == 1 && device->match->DragEnabled();
    };
    while (!isPlacing(fair) || !isPlacing(foul)) {
      match->clock.Advance(0.1);
      for (LiveDevice* device : {fair, foul}) {
        device->Frame();
        if (device->match->roundNumber == 0) Play(*device);
      }
    }
  }
  void Play(LiveDevice& device) const {
    if (!device.match->DragEnabled()) return;
    if (&device == fair)
      for (GameCard* card : device.match->myPlayerValues.CardsInHand())
        for (const int slot : {0, 1, 2})
          if (device.match->PlaceCard(*card, static_cast<CardInPlaySlot>(slot))) break;
    device.match->PlayCards();
  }
  std::optional<bool> HasFairWon(const LiveDevice& says) const { return match->HasWon(*fair, says); }
  void Say(const Json& properties) const { foul->rooms->SetProperties(properties); }
  // Ends the turn with other places, by the card's code.
  void Place(const std::function<void(Json& cards)>& change) const {
    const auto& [key, turn] = *std::prev(foul->playerData->turnData.end());
    Json cards = ToJson(turn.cards);
    change(cards);
    Say({{"turnData", {{key, {{"cards", cards}, {"complete", true}}}}}});
  }
  std::vector<std::string> Hand() const {  // the dearest card first
    GameCards hand = foul->match->myPlayerValues.CardsInHand();
    std::ranges::stable_sort(hand, std::greater(), &GameCard::GetCurrentEnergy);
    std::vector<std::string> codes;
    for (const GameCard* card : hand) codes.push_back(card->cardModel->code);
    return codes;
  }
  Json Round(bool wonByFoul) const { return {{"hostWon", wonByFoul == isHostFoul}}; }
};

TEST_F(FoulPlay, Loses) {
  enum Afterwards { PlaysOn, OnlyTalks, IsGone };
  struct Foul {
    const char* what;
    std::function<void()> commit;
    Afterwards afterwards;
    const char* end;  // of the fair one
  };
  const auto say = [&](const char* flag) { return [=, this] { Say({{"gameState", {{flag, true}}}}); }; };
  const Foul fouls[] = {
      {"gives up", say("gameConceded"), OnlyTalks, "won CONCEDE"},
      {"leaves", [&] { foul->rooms->LeaveRoom(); }, IsGone, "won TIMEOUT"},
      {"stays away", [&] { foul->rooms->Disconnect(); }, IsGone, "won TIMEOUT"},
      {"falls silent", [] {}, IsGone, "won TIMEOUT"},
      {"doesn't move any more", [] {}, OnlyTalks, "won TIMEOUT"},
      {"begins no other turn", [&] { Play(*foul); }, OnlyTalks, "won TIMEOUT"},
      {"says that the other one has left", say("timeoutWin"), OnlyTalks, "won TIMEOUT"},
      {"aborts the match", say("gameAborted"), OnlyTalks, "won TIMEOUT"},
      {"says that it has won rounds that are still to come",
       [&] {
         Say({{"roundData", {{"r1", Round(true)}, {"r2", Round(true)}, {"r3", Round(true)}}}});
       },
       PlaysOn, "won CONCEDE"},
      {"says that it has lost them",
       [&] {
         Say({{"roundData", {{"r1", Round(false)}, {"r2", Round(false)}}}});
       },
       OnlyTalks, "won CONCEDE"},
      {"sends what can't be read",
       [&] {
         Say({{"turnData", {{"1-0", {{"summary", Json::array()}}}}}});
       },
       OnlyTalks, "won CONCEDE"},
      {"skips turns",
       [&] {
         Say({{"turnData", {{"4-0", {{"complete", true}}}}}});
       },
       OnlyTalks, "won CONCEDE"},
      {"is ahead of the other one",
       [&] {
         const Json cards = ToJson(std::prev(foul->playerData->turnData.end())->second.cards);
         for (const char* turn : {"1-0", "1-1"})
           Say({{"turnData", {{turn, {{"cards", cards}, {"complete", true}}}}}});
       },
       OnlyTalks, "won CONCEDE"},
      {"plays foreign cards", [&] { Place([](Json& cards) { cards["?"] = 10; }); }, OnlyTalks, "won CONCEDE"},
      {"plays at a place that doesn't exist",
       [&] { Place([&](Json& cards) { cards[Hand()[0]] = 1'000'000'000; }); }, OnlyTalks, "won CONCEDE"},
      {"plays what it hasn't drawn",
       [&] { Place([&](Json& cards) { *std::ranges::find(cards, Json(1)) = 10; }); }, OnlyTalks,
       "won CONCEDE"},
      {"stacks its deck anew",
       [&] {
         Place([](Json& cards) {
           const std::string first = cards.begin().key();
           const Json place = cards.front();
           cards.erase(first);
           cards[first] = place;
         });
       },
       OnlyTalks, "won CONCEDE"},
      {"plays two cards in one place",
       [&] { Place([&](Json& cards) { cards[Hand()[0]] = cards[Hand()[1]] = 10; }); }, OnlyTalks,
       "won CONCEDE"},
      {"plays more than it can pay",
       [&] {
         Place([&](Json& cards) {
           for (const size_t slot : {0, 1, 2}) cards[Hand()[slot]] = 10 + slot;
         });
       },
       OnlyTalks, "won TIMEOUT"},
  };
  for (const Foul& each : fouls) {
    for (const bool byHost : {true, false}) {
      SCOPED_TRACE(fmt::format("the {} {}", byHost ? "host" : "guest", each.what));
      BeginSecondRound(byHost);
      each.commit();
      EXPECT_NE(HasFairWon(*foul), false) << "and claims the victory at once";
      for (int frame = 0; frame < 3000 && !fair->match->gameOver; frame++) {
        match->clock.Advance(0.1);
        fair->Frame();
        Play(*fair);
        if (each.afterwards == OnlyTalks) Say({{"heartbeat", true}});
        if (each.afterwards != PlaysOn) continue;
        foul->Frame();
        Play(*foul);
      }
      EXPECT_EQ(fair->End(), each.end);
      for (const LiveDevice* first : {fair, foul}) EXPECT_EQ(HasFairWon(*first), true);
    }
  }
}

TEST_F(FoulPlay, HidesNoMoveFromWhoWasAway) {
  BeginSecondRound(true);
  fair->rooms->LoseConnection(DisconnectCause::ConnectionLost);
  foul->Frame();
  Play(*foul);
  Say({{"turnData", nullptr}});
  Say({{"turnData", {{"0-0", {{"ready", true}}}}}});
  for (int frame = 0; frame < 30; frame++) {
    match->clock.Advance(0.1);
    fair->Frame();
  }
  EXPECT_TRUE(fair->match->opponentTurnComplete);
}

// The fair one sees a contradiction, and ends the match.
TEST_F(FoulPlay, DeniesNoRoundThatItHasLost) {
  const auto hasPlayed = [](const LiveDevice* device) {
    const TurnObject* last = device->playerData->turnData.Find("1-2");
    return last && last->complete;
  };
  for (const bool saysNothing : {false, true}) {
    BeginSecondRound(false);
    for (int frame = 0; frame < 3000 && !fair->match->gameOver; frame++) {
      match->clock.Advance(0.1);
      fair->Frame();
      if (hasPlayed(foul) || fair->match->turnNumber < 2) Play(*fair);
      if (hasPlayed(fair)) {
        Say({{"roundData", {{"r1", saysNothing ? Json() : Round(true)}}}});
      } else {
        foul->Frame();
        Play(*foul);
      }
    }
    EXPECT_EQ(fair->End(), "won TIMEOUT");
  }
}

TEST_F(FoulPlay, IsNotAssumedOfWhoIsCutOff) {
  BeginSecondRound(false);
  fair->rooms->Disconnect();
  match->clock.Advance(8);
  EXPECT_EQ(HasFairWon(*fair), false) << "whoever ends a match that could go on";
  foul->rooms->Disconnect();
  match->clock.Advance(16);
  for (const LiveDevice* first : {fair, foul})
    EXPECT_EQ(HasFairWon(*first), std::nullopt) << "the operator's own line may have broken";
}

// Whatever a line does in the last turn, the loser isn't shown a victory.
TEST(LiveMatch, ADropInTheLastTurnDoesntChangeItsEnd) {
  const TestCatalogue catalogue = TestCatalogue::FromContent();
  for (uint64_t seed = 1; seed <= 300; seed++) {
    SCOPED_TRACE(seed);
    Random random(seed);
    LiveMatch match(catalogue, seed);
    match.rules.numberOfRounds = match.rules.numberOfTurns = 1;
    for (LiveDevice* device : {&match.host, &match.guest})
      device->hasWon = [&match, device] { return match.HasWon(*device, *device); };
    match.Begin();
    LiveDevice& device = random.Index(2) == 0 ? match.host : match.guest;
    const int drop = random.Int(10, 100), back = drop + random.Int(1, 200);  // in frames
    for (int frame = 0; frame < 3000 && !match.IsOver(); frame++) {
      device.rooms->offline = frame >= drop && frame < back;
      if (frame == drop && device.rooms->IsConnected())
        device.rooms->LoseConnection(DisconnectCause::ConnectionLost);
      match.Frame();
    }
    const std::string ends = match.host.End() + ", " + match.guest.End();
    ASSERT_TRUE(match.IsOver()) << ends;
    EXPECT_FALSE(match.host.outcome->gameWon && match.guest.outcome->gameWon) << ends;
  }
}

}  // namespace
