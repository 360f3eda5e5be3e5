#include "tests/battle/engine/TestBattle.h"

namespace {

// The bot's side in a battle: Z Y X W V in its hand.
class Bot : public testing::Test {
 protected:
  Bot() { battle.opponentPlays = "7"; }  // a card that it doesn't have, so its hand stays whole

  HandAnalyzer& Search() {
    if (!battle.match) battle.Begin();
    battle.match->aiOpponent.handAnalyzer.CalculatePotentialPlays(battle.match->random);
    return battle.match->aiOpponent.handAnalyzer;
  }
  static std::string Codes(const PotentialPlay& play) {
    std::string codes;
    for (const GameCard* card : play.cardsToPlay) codes += card->cardModel->code;
    return codes;
  }

  TestBattle battle;
};

TEST_F(Bot, ConsidersEveryPlayItCanAfford) {
  battle.rules.startingEnergy = 99;
  EXPECT_EQ(Search().potentialPlays.size(), 25u);
  battle.match->opponentPlayerValues.energyStartOfTurn = 2;
  EXPECT_EQ(Search().potentialPlays.size(), 4u + 6u);  // W costs 3
  battle.match->opponentPlayerValues.energyStartOfTurn = 0;
  EXPECT_EQ(Search().Choose(1, 1, battle.match->random), nullptr);
  for (const GameCard* card : battle.match->opponentPlayerValues.CardsInHand())
    EXPECT_EQ(card->inPlaySlot, CardInPlaySlot::NONE);
}

TEST_F(Bot, WeighsPowerEnergyAndArenas) {
  Search();
  battle.match->opponentPlayerValues.baseEnergyPerTurn = 0;  // energy is dear: ten points of power each
  const auto value = [&](const std::string& codes) {
    const HandAnalyzer& search = Search();
    for (const PotentialPlay& play : search.potentialPlays)
      if (Codes(play) == codes) return play.totalValue / search.roundPriority;
    return 0.0f;
  };
  EXPECT_NEAR(value("Z"), 10 - 10, 0.001);
  EXPECT_NEAR(value("W"), 30 - 30, 0.001);
  battle.match->opponentPlayerValues.baseEnergyPerTurn = 99;  // energy is free
  EXPECT_NEAR(value("W"), 30, 0.001);
  EXPECT_NEAR(value("ZW"), 40, 0.001);
}

TEST_F(Bot, ValuesAbilitiesAndFindsTheirSlots) {
  battle.rules.startingEnergy = battle.rules.energyPerTurn = 99;
  battle.rules.numberOfTurns = battle.rules.numberOfRounds = 1;
  battle.Ability("Y", R"("value": 40, "target": "ADJACENT_CARDS")");
  const PotentialPlay& best = Search().potentialPlays.front();
  const auto place = Codes(best).find('Y');
  ASSERT_NE(place, std::string::npos);
  EXPECT_EQ(best.cardPositions[place], 1);  // in the middle it has two neighbours
}

TEST_F(Bot, CopesWithAbilitiesOfValueZero) {
  battle
      .Ability("A",
               R"("effect": "BURN", "value": 0, "target": "OPPONENT_HAND", "duration": "UNTIL_GAME_END")")
      .Ability("Z", R"("value": 0, "target": "THIS_CARD")");
  battle.Play("A");
  EXPECT_TRUE(battle.Theirs("Z").IsBurning());
  for (const PotentialPlay& play : Search().potentialPlays) EXPECT_TRUE(std::isfinite(play.totalValue));
}

TEST(TutorialDecks, AreWholeDecksOfTheCatalogue) {
  const TestCatalogue catalogue = TestCatalogue::FromContent();
  const Json decks = ParseJson(ReadFile(ProjectRoot() / "operator/nodes/tutorial_decks.json"));
  for (const char* name : {"tutorial_bot_deck", "easy_bot_deck_1", "easy_bot_deck_2", "easy_bot_deck_3"}) {
    SCOPED_TRACE(name);
    std::set<std::string> codes;
    for (const Json& code : decks.at(name)) codes.insert(code);
    EXPECT_EQ(codes.size(), 18u);
    for (const std::string& code : codes) EXPECT_TRUE(catalogue.GetCardModelWithCode(code)) << code;
  }
}

TEST_F(Bot, IsAsStrongAsThePlayersGamesSay) {
  struct Case {
    int gamesPlayed;
    std::vector<float> strengths;
    float expected;
  };
  for (const Case& c :
       {Case{0, {0.3f, 0.6f}, 0.3f}, Case{2, {0.3f, 0.6f}, 0.6f}, Case{3, {0.3f}, 0}, Case{0, {}, 0}}) {
    GameStaticData::multiplayerConfig.bot_difficulty.game_number = c.strengths;
    TestBattle match;
    match.services.Counts().gamesPlayed = c.gamesPlayed;
    match.Begin();
    EXPECT_EQ(match.match->aiOpponent.lowerBound, c.expected);
  }
  GameStaticData::multiplayerConfig = {};
}

}  // namespace
