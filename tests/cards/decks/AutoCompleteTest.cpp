#include <gtest/gtest.h>

#include "battle/engine/TestCatalogue.h"
#include "battle/engine/match/GameMaster.h"
#include "cards/decks/DeckAutoComplete.h"

namespace {

constexpr size_t deckSize = 18;

CardModel MakeCard(int id, int power, int energy) {
  RWCardModel card;
  card.id = id;
  card.power = power;
  card.energy = energy;
  return std::make_shared<RWCardModel>(card);
}

std::vector<int> Ids(const CardList& cards) {
  std::vector<int> ids;
  for (const CardModel& card : cards) ids.push_back(card->id);
  return ids;
}

TEST(DeckAutoComplete, FillsWhatIsFreeWithoutRepeatingACard) {
  const CardList cards = {MakeCard(1, 50, 3), MakeCard(2, 10, 1), MakeCard(3, 60, 3), MakeCard(4, 60, 5)};
  const CardList deck = {cards[2], nullptr, nullptr};
  EXPECT_EQ(Ids(DeckAutoComplete::Choose(deck, cards)), (std::vector{1, 4}));
  EXPECT_EQ(DeckAutoComplete::Choose(CardList(9), cards).size(), 4);
  EXPECT_TRUE(DeckAutoComplete::Choose(cards, cards).empty());
}

// Two equally good bots play; one has the completed deck, the other random cards of the same collection.
bool Wins(const TestCatalogue& catalogue, const CardList& deck, const CardList& other, uint64_t seed) {
  const auto codes = [](const CardList& cards) {
    std::vector<std::string> list;
    for (const CardModel& card : cards) list.push_back(card->code);
    return list;
  };
  Clock clock;
  clock.DriveByHand(0);
  GameStaticData::gameConfig = std::make_shared<GameConfig>();
  GameStaticData::gameConfig->isBotGame = true;
  GameStaticData::playerData = std::make_shared<PlayerData>();
  GameStaticData::playerData->deck = codes(deck);
  GameStaticData::opponentData = std::make_shared<PlayerData>();
  GameStaticData::opponentData->custId = "bot";
  GameStaticData::opponentData->deck = codes(other);
  BattleView view;
  MatchServices services;
  GameMaster match(view, catalogue, services, clock, Random(seed));
  match.SetupGame();
  match.aiOpponent.lowerBound = match.aiOpponent.upperBound = 0.9f;
  HandAnalyzer player(match.myPlayerValues);
  player.LearnDeck();
  for (int turns = 0; !match.gameOver && turns < 100;) {
    clock.Advance(0.1);
    match.Update();
    if (!match.DragEnabled()) continue;
    ++turns;
    player.CalculatePotentialPlays(match.random);
    if (const PotentialPlay* play = player.Choose(0.9f, 0.9f, match.random))
      for (size_t i = 0; i < play->cardsToPlay.size(); i++)
        match.PlaceCard(*play->cardsToPlay[i], static_cast<CardInPlaySlot>(play->cardPositions[i]));
    match.PlayCards();
  }
  return GameStaticData::gameOutcome->gameWon;
}

TEST(DeckAutoComplete, BeatsARandomDeckOfTheSameCards) {
  const TestCatalogue catalogue = TestCatalogue::FromContent();
  Random random(5);
  constexpr int games = 60;
  int won = 0;
  for (int game = 0; game < games; ++game) {
    const CardList owned = random.Pick(CardList(catalogue.cards), game % 2 ? 60 : 200);
    won += Wins(catalogue, DeckAutoComplete::Choose(CardList(deckSize), owned), random.Pick(owned, deckSize),
                static_cast<uint64_t>(game));
  }
  EXPECT_GT(won, games * 2 / 3);
}

}  // namespace
