#include "tests/battle/engine/WholeMatches.h"

namespace {

// A screen that takes its time over everything.
struct SlowView : BattleView {
  bool HasPauses() const override { return true; }
  Routine StartRound(const RoundLozenge&, int) override { return Take(4); }
  Routine RevealCard(GameCard&) override { return Take(0.3); }
  Routine ShowAbility(GameCard&) override { return Take(0.6); }
  Routine ShowArenaAbilities() override { return Take(2); }
  Routine PlayCombo(bool, const ComboTrigger&) override { return Take(3); }
  Routine ShowTurnScore(PlayerValues&) override { return Take(1); }
  Routine RoundEnd(const RoundLozenge&, bool) override { return Take(2); }
  static Routine Take(double seconds) { co_await Seconds(seconds); }
};

// The state at each of the player's turns.
std::vector<std::string> Play(const BattleCatalogue& catalogue, const std::vector<std::string>& deck,
                              BattleView& view) {
  GameStaticData::gameConfig = std::make_shared<GameConfig>();
  GameStaticData::gameConfig->isBotGame = true;
  GameStaticData::gameConfig->gameRules.turnDuration = 0;
  GameStaticData::playerData = std::make_shared<PlayerData>();
  GameStaticData::opponentData = std::make_shared<PlayerData>();
  GameStaticData::playerData->deck = {deck.begin(), deck.begin() + 18};
  GameStaticData::opponentData->deck = {deck.begin() + 18, deck.end()};
  GameStaticData::opponentData->custId = "bot";
  MatchServices services;
  Clock clock;
  clock.DriveByHand(0);
  GameMaster match(view, catalogue, services, clock, Random(1));
  match.SetupGame();
  HandAnalyzer player(match.myPlayerValues);
  player.LearnDeck();
  Random random(2);

  std::vector<std::string> states;
  for (int frame = 0; frame < 200'000 && !match.gameOver; frame++) {
    clock.Advance(0.1);
    match.Update();
    if (!match.DragEnabled() || !match.opponentTurnComplete) continue;
    states.push_back(Describe(match.myPlayerValues) + "\n" + Describe(match.opponentPlayerValues));
    player.CalculatePotentialPlays(random);
    const PotentialPlay* play = player.Choose(1, 1, random);
    for (size_t i = 0; play && i < play->cardsToPlay.size(); i++)
      match.PlaceCard(*play->cardsToPlay[i], static_cast<CardInPlaySlot>(play->cardPositions[i]));
    match.PlayCards();
  }
  EXPECT_TRUE(match.gameOver);
  GameStaticData::ClearData();
  return states;
}

TEST(Battle, AScreensPaceChangesNothing) {
  const TestCatalogue catalogue = TrickyCatalogue();
  std::vector<std::string> codes;
  for (const auto& card : catalogue.cards) codes.push_back(card->code);
  for (int seed = 1; seed <= 4; seed++) {
    const std::vector<std::string> deck = Random(seed).Pick(codes, 36);
    BattleView silent;
    SlowView slow;
    const auto states = Play(catalogue, deck, silent);
    EXPECT_GE(states.size(), 9u);
    EXPECT_EQ(states, Play(catalogue, deck, slow));
  }
}

}  // namespace
