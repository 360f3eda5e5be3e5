#include "battle/engine/live/RoundLozengeShuffler.h"
#include "tests/battle/engine/TestBattle.h"

namespace {

using WinCondition = GameOutcome::WinCondition;
using EndState = GameStaticData::GameEndState;

TEST(Battle, UnspentEnergyStaysWithinFloorAndCap) {
  TestBattle battle;
  battle.rules.energyCap = 12;
  battle.Begin();
  const auto energy = [&] { return battle.match->myPlayerValues.CurrentEnergy(); };
  EXPECT_EQ(energy(), 7);  // no gain before the first turn
  battle.Place("D", 0);
  EXPECT_EQ(energy(), 4);
  EXPECT_FALSE(battle.Place("F", 1));  // not in the hand
  battle.match->PlayCards();
  battle.Play("");
  EXPECT_EQ(energy(), 11);
  battle.Play("A");
  EXPECT_EQ(energy(), 12);

  TestBattle poor;
  poor.rules.energyPerTurn = -5;
  poor.rules.minimumEnergy = 9;
  poor.Play("AD");
  EXPECT_EQ(poor.match->myPlayerValues.CurrentEnergy(), 9);
}

TEST(Battle, WhatTheRulesDrainGoesToNeitherSide) {
  TestBattle battle;
  battle.rules.SetAbility(ParseJson(R"({"0": {"trigger": 3, "effect": 4, "value": 1}})"));
  battle.Begin();
  EXPECT_EQ(battle.match->myPlayerValues.CurrentEnergy(), 5);  // each side's rules take one from both
  EXPECT_EQ(battle.match->opponentPlayerValues.CurrentEnergy(), 5);
}

TEST(Battle, WhatAPlacedCardGivesGoesWithIt) {
  TestBattle battle;
  battle.rules.startingEnergy = 2;
  battle.Ability("A", R"("effect": "ENERGY", "value": 4)")
      .Ability("B", R"("value": 5, "target": "PLAYER_HAND")");
  battle.Begin();
  for (int i = 0; i < 3; i++) {  // again and again: energy doesn't pile up
    EXPECT_TRUE(battle.Place("A", 0));
    EXPECT_EQ(battle.match->myPlayerValues.CurrentEnergy(), 5);
    battle.TakeBack("A");
    EXPECT_EQ(battle.match->myPlayerValues.CurrentEnergy(), 2);
  }
  battle.Place("A", 0);
  EXPECT_TRUE(battle.Place("D", 1));  // affordable only with A's gift
  battle.TakeBack("A");
  EXPECT_EQ(battle.Mine("D").position, CardPosition::IN_HAND);

  battle.Place("B", 1);
  EXPECT_EQ(battle.Changes(), "A+5 B+5 C+5 D+5 E+5");
  battle.TakeBack("B");
  EXPECT_EQ(battle.Changes(), "");
}

TEST(Battle, WhatAPlacedCardGivesIsNewsOnce) {
  TestBattle battle;
  battle.Ability("A", R"("effect": "POWER_TURN", "value": 3, "duration": "UNTIL_ROUND_END")");
  battle.Begin();
  battle.Place("A", 0);
  EXPECT_EQ(battle.counted, std::vector{3});
  EXPECT_EQ(battle.Play(""), "me:ppt+3");
  EXPECT_EQ(battle.counted, std::vector{3});
  EXPECT_FALSE(battle.match->myPlayerValues.AwaitsPreviews());
}

TEST(Battle, WhatAPlacedCardDoesStaysInSight) {
  TestBattle battle;
  battle.Ability("B", R"("value": 2, "target": "PLAYER_HAND")")
      .Ability("C", R"("effect": "LOCK", "target": "OPPONENT_HAND", "targetRandom": 1, "randomReveal": 1)");
  battle.Begin();
  battle.Place("A", 0);
  battle.Place("B", 1);
  battle.Place("C", 2);
  const GameCard& locked =
      *std::ranges::find_if(battle.match->opponentPlayerValues.playerCards, &GameCard::IsLocked);
  int acted = 0;
  battle.cardActed = [&] {  // A first
    acted++;
    EXPECT_EQ(battle.Mine("A").GetShownPower(), 12);
    EXPECT_TRUE(locked.IsShownWith(AbilityEffectEnum::LOCK));
  };
  battle.Play("");
  EXPECT_GE(acted, 3);
}

TEST(Battle, OnlyThePlayersHandGoesToFreeSlots) {
  TestBattle battle;
  battle.Begin();
  EXPECT_FALSE(battle.Place("A", -1));
  EXPECT_FALSE(battle.Place("A", 3));
  EXPECT_TRUE(battle.Place("A", 1));
  EXPECT_FALSE(battle.Place("B", 1));
  EXPECT_FALSE(battle.match->PlaceCard(battle.Theirs("Z"), CardInPlaySlot::LEFT));
  battle.TakeBack("F");  // in the deck
  battle.match->TakeBackCard(battle.Theirs("Z"));
  EXPECT_EQ(battle.Mine("F").position, CardPosition::IN_DECK);
  EXPECT_TRUE(battle.Place("A", 2));
  battle.TakeBack("A");
  EXPECT_TRUE(battle.Place("B", 2));
}

TEST(Battle, AMoveThatPlacedCardsCantPayForIsRefused) {
  TestBattle battle;
  battle.Ability("A", R"("effect": "ENERGY", "value": 4, "target": "PLAYER_HAND", "excludeSelf": 1)")
      .Ability("B", R"("effect": "ENERGY", "value": -6)");
  battle.Begin();
  EXPECT_TRUE(battle.Place("D", 0));
  EXPECT_FALSE(battle.Place("A", 1));
  EXPECT_FALSE(battle.Place("B", 1));
  EXPECT_EQ(battle.Changes(), "");
  EXPECT_EQ(battle.match->myPlayerValues.CurrentEnergy(), 4);
  battle.TakeBack("D");
  EXPECT_TRUE(battle.Place("A", 1));
  EXPECT_FALSE(battle.Place("D", 0));
}

TEST(Battle, CapsOfMinusOneAndHugeOnesAreNone) {
  for (const int cap : {-1, 9999, 2'000'000'000}) {
    TestBattle battle;
    battle.rules.energyCap = battle.rules.maxPowerPerTurn = cap;
    battle.Ability("A", R"("effect": "POWER_TURN", "value": 8, "duration": "UNTIL_GAME_END")");
    EXPECT_EQ(battle.Play("A"), "me:ppt+8");
    EXPECT_EQ(battle.match->myPlayerValues.CurrentEnergy(), 13);
  }
}

TEST(Battle, EqualRoundsGoOnUntilATurnDecides) {
  TestBattle battle;
  battle.opponentPlays = "7";  // nothing
  battle.Begin();
  battle.match->aiOpponent.handAnalyzer.isDebugAFKBotMode = true;
  for (int turn = 0; turn < 4; turn++) battle.Play("");
  EXPECT_EQ(battle.match->roundNumber, 0);
  battle.Play("A");
  EXPECT_EQ(battle.match->roundNumber, 1);
  EXPECT_EQ(battle.match->turnNumber, 0);
  EXPECT_EQ(battle.match->myPlayerValues.roundsWon, 1);
  EXPECT_EQ(battle.match->opponentPlayerValues.roundsWon, 0);
  EXPECT_EQ(GameStaticData::gameOutcome->turnPlayerScores.size(), 5u);
}

TEST(Battle, EndsOnceMoreThanHalfTheRoundsAreWon) {
  TestBattle battle;
  battle.opponentPlays = "7";  // nothing
  battle.Begin();
  battle.match->aiOpponent.handAnalyzer.isDebugAFKBotMode = true;
  int turns = 0;
  for (; !battle.match->gameOver; turns++) battle.Play(turns % 2 ? "DE" : "ABC");
  battle.match->Update();
  battle.clock.Advance(1);
  battle.match->Update();
  EXPECT_EQ(turns, 9);
  EXPECT_TRUE(GameStaticData::gameOutcome->gameWon);
  EXPECT_EQ(GameStaticData::gameConfig->gameEndState, EndState::DEFAULT);
  EXPECT_EQ(battle.services.Counts().gamesPlayed, 1);
  EXPECT_EQ(battle.services.Counts().gameWins, 1);

  const Json events = battle.match->gameDataTracker.TaskEvents();
  ASSERT_EQ(events.size(), 6u);
  EXPECT_EQ(events[1]["actionData"][0]["roundCount"], 3);
  EXPECT_EQ(events[2]["actionData"].size(), 3u);
  EXPECT_EQ(events[3]["actionData"].size(), 9u);
  EXPECT_EQ(events[3]["actionData"][0]["cardCount"], 3);
}

TEST(Battle, EveryEndHasItsState) {
  struct Case {
    bool win;
    WinCondition condition;
    EndState state;
    int gamesPlayed;
  };
  const Case cases[] = {{false, WinCondition::CONCEDE, EndState::CONCEDED, 0},
                        {true, WinCondition::CONCEDE, EndState::OPPONENT_CONCEDED, 0},
                        {false, WinCondition::TIMEOUT, EndState::DISCONNECTED, 1},
                        {true, WinCondition::TIMEOUT, EndState::OPPONENT_DISCONNECTED, 1},
                        {false, WinCondition::STARTED_ANOTHER_GAME, EndState::DEFAULT, 0}};
  for (const Case& c : cases) {
    SCOPED_TRACE(static_cast<int>(c.condition));
    TestBattle battle;
    battle.Begin();
    battle.match->GameOver(c.win, c.condition);
    battle.match->GameOver(!c.win, WinCondition::STANDARD);  // too late
    battle.clock.Advance(1);
    battle.match->Update();
    EXPECT_EQ(GameStaticData::gameOutcome->gameWon, c.win);
    EXPECT_EQ(GameStaticData::gameConfig->gameEndState, c.state);
    EXPECT_EQ(battle.services.Counts().gamesPlayed, c.gamesPlayed);
  }
}

TEST(Battle, ClaimsTheAccountOnceAndGivesWayToAnother) {
  struct : MatchServices {
    std::string active;
    int claims = 0;
    std::string ActiveGame() const override { return active; }
    void SetGameActive(const std::string&) override { claims++; }
  } services;
  TestBattle battle;
  battle.Begin();
  GameMaster match(battle.View(), battle.catalogue, services, battle.clock);
  match.SetupGame();
  const auto claimsWhile = [&](const std::string& active) {
    services.active = active;
    match.Update();
    match.Update();
    return services.claims;
  };
  EXPECT_EQ(claimsWhile(""), 1);  // the profile shows it late
  EXPECT_EQ(claimsWhile("match"), 1);
  EXPECT_EQ(claimsWhile(""), 2);  // lost with the connection
  EXPECT_FALSE(match.gameOver);
  claimsWhile("another");
  EXPECT_TRUE(match.gameOver);
  EXPECT_EQ(GameStaticData::gameOutcome->winCondition, WinCondition::STARTED_ANOTHER_GAME);
}

TEST(Battle, IsDeclaredVoidOnce) {
  struct : MatchServices {
    std::vector<std::function<void(bool, int)>> requests;
    void AbortBattle(const std::string&, const Json&, std::function<void(bool, int)> done) override {
      requests.push_back(std::move(done));
    }
  } services;
  TestBattle battle;
  battle.Begin();
  GameMaster match(battle.View(), battle.catalogue, services, battle.clock);
  match.SetupGame();
  match.DeclareGameVoid("minusEnergy");
  match.DeclareGameVoid("minusEnergy");
  ASSERT_EQ(services.requests.size(), 1u);
  services.requests[0](false, 335);
  EXPECT_EQ(GameStaticData::gameOutcome->winCondition, WinCondition::TIMEOUT);
  EXPECT_EQ(GameStaticData::gameConfig->gameEndState, EndState::DISCONNECTED);
}

TEST(Battle, APlayersTimeRunsOut) {
  TestBattle battle;
  battle.Begin();
  battle.match->Update();
  battle.clock.Advance(29);
  battle.match->Update();
  EXPECT_NEAR(battle.match->turnTimer, 1, 0.2);
  EXPECT_EQ(battle.match->absoluteTurnNumber, 0);
  battle.clock.Advance(2);
  battle.match->Update();
  EXPECT_EQ(battle.match->absoluteTurnNumber, 1);
}

TEST(Battle, FourLockedCardsBreakFree) {
  for (const int locked : {3, 4}) {
    TestBattle battle;
    battle.Ability("Z",
                   fmt::format(R"("effect": "LOCK", "target": "OPPONENT_HAND", "targetCount": {})", locked));
    battle.Play("A");
    EXPECT_EQ(battle.Changes(), locked == 3 ? "B:lock C:lock D:lock" : "");
    EXPECT_EQ(battle.Place("B", 0), locked == 4);
  }
}

TEST(Battle, BurnsUseUpACardsPower) {
  TestBattle battle;
  battle.Ability("B", R"("effect": "BURN", "value": 6, "target": "PLAYER_DECK")");
  battle.Play("B");  // F is drawn burning
  EXPECT_EQ(battle.Mine("F").GetCurrentPower(), 4);
  battle.Play("A");
  EXPECT_EQ(battle.Mine("F").GetCurrentPower(), 0);
  battle.Play("F");  // and the deck puts the fire out
  EXPECT_EQ(battle.Mine("F").GetCurrentPower(), 10);
}

TEST(Battle, CombosCountForBothSides) {
  TestBattle battle;
  battle.Card("A").SetComboString(R"(["A", "B"])");
  battle.Card("X").SetComboString(R"(["X", "Z"])");
  battle.Play("AC");
  EXPECT_EQ(battle.match->myPlayerValues.comboCount, 0);
  EXPECT_EQ(battle.match->opponentPlayerValues.comboCount, 1);
  battle.Play("D");
  battle.Play("-AB");
  EXPECT_EQ(battle.match->myPlayerValues.comboCount, 1);
}

TEST(Battle, ADeckSmallerThanTheHandIsPlayedToo) {
  TestBattle battle;
  battle.rules.numberOfRounds = 2;  // an even number may need a round more
  battle.Begin();
  GameStaticData::playerData->deck = {"A", "", "GONE"};
  GameStaticData::opponentData->deck = {"Z"};
  GameMaster match(battle.View(), battle.catalogue, battle.services, battle.clock);
  match.SetupGame();
  for (int frame = 0; frame < 300 && !match.gameOver; frame++) {
    battle.clock.Advance(0.1);
    match.Update();
    if (!match.DragEnabled()) continue;
    GameCard& card = *match.myPlayerValues.FindCard("A");
    if (match.roundNumber != 0) match.PlaceCard(card, CardInPlaySlot::LEFT);
    match.PlayCards();
  }
  EXPECT_GT(match.absoluteTurnNumber, 3);
  EXPECT_EQ(match.myPlayerValues.playerCards.size(), 1u);
}

TEST(RoundArenas, FeaturedOnesComeFirstAndTravelToTheGuest) {
  TestBattle battle;
  battle.Begin();
  battle.rules.featuredCollectionsV3 = {
      {"SEA1", 30, true}, {"SEA", 0, true}, {"NOWHERE", 5, true}, {"LOL1", 0, false}};
  const RoundLozengeShuffler shuffler(*battle.match, battle.rules, GameStaticData::GameType::LEAGUE);
  Random random(3);
  const auto selection = shuffler.SetupArenaLozengesForGame(random);
  ASSERT_EQ(selection.size(), 5u);
  const auto order = RoundLozengeShuffler::RoundOrder(selection);
  const auto guests = shuffler.SetRoundsAsGuest(order);
  int featured = 0;
  for (size_t i = 0; i < selection.size(); i++) {
    for (const auto& card : battle.catalogue.cards)
      EXPECT_EQ(selection[i].BoostFor(*card), guests[i].BoostFor(*card));
    const int boost = selection[i].BoostFor(battle.Card("A")).second;
    featured += boost == 30 || (selection[i].albumKey == "SEA" && boost == 10);
    EXPECT_EQ(selection[i].isDuplicateRound, selection[i].albumKey == "SEA");
  }
  EXPECT_EQ(featured, 2);
  EXPECT_EQ(shuffler.SetRoundsAsGuest({{{"NOWHERE", 10}}, {{"SEA", INT64_MIN}}, {}}).size(), 0u);
}

}  // namespace
