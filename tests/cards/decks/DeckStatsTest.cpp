#include "cards/decks/DeckStats.h"

#include <gtest/gtest.h>

#include "collection/decks/DeckSceneController.h"

TEST(DeckStats, CountsCardsAndNotEmptySlots) {
  World world;  // numbers are written in its language
  CardList deck{nullptr};
  for (const int power : {3, 2, 9, 1, 3, 2}) {
    RWCardModel card;
    card.id = static_cast<int>(deck.size());
    card.power = power;
    card.energy = 10 - power;
    deck.push_back(std::make_shared<RWCardModel>(card));
  }
  const DeckStats stats(deck);
  EXPECT_EQ(stats.power.Mode(), 2);
  EXPECT_EQ(stats.power.Median(), 3);
  EXPECT_EQ(stats.AveragePower(), "3");
  EXPECT_EQ(stats.AverageEnergy(), "6.7");
  EXPECT_EQ(stats.PowerPerEnergy(), "0.5");
  EXPECT_EQ(stats.Rarities().at("COMMON"), 6);
  const auto powers = [](const CardList& cards) {
    std::string text;
    for (const CardModel& card : cards) text += std::to_string(card->power);
    return text;
  };
  EXPECT_EQ(powers(stats.CheapestHand()), "933");
  EXPECT_EQ(powers(stats.MostExpensiveHand()), "122");
  EXPECT_EQ(DeckStats({}).AverageEnergy(), "0.0");
}

TEST(DeckList, HasTheDeckPlayedLastInFront) {
  for (const auto& [lastPlayed, order] : {std::pair(7, "BDCA"), std::pair(0, "ADCB")}) {
    std::vector<RWDeck> decks(4);
    for (size_t i = 0; i < decks.size(); ++i) {
      decks[i].name = static_cast<char>('A' + i);
      if (i > 0) decks[i].created = static_cast<int64_t>(i);
    }
    decks[1].lastPlayed = lastPlayed;
    DeckSceneController::OrderDecksList(decks);
    std::string names;
    for (const RWDeck& deck : decks) names += deck.name;
    EXPECT_EQ(names, order);
  }
}
