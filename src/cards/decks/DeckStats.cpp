#include "cards/decks/DeckStats.h"

#include <numeric>

#include "app/Numbers.h"

namespace {

bool IsPlayers(AbilityTargetType type) {
  using enum AbilityTargetType;
  return IsOneOf(type, PLAYER, PLAYER_HAND, PLAYER_ALL_CARDS, PLAYER_PLAYED, PLAYER_DECK);
}

using Counts = OrderedMap<std::string, int>;

std::vector<std::pair<std::string, int>> MostFirst(const Counts& counts) {
  std::vector<std::pair<std::string, int>> sorted(counts.begin(), counts.end());
  std::ranges::stable_sort(sorted, std::greater(), &std::pair<std::string, int>::second);
  return sorted;
}

CardList Hand(CardList cards, const std::function<bool(int, int)>& isBefore) {
  std::ranges::stable_sort(cards, isBefore, [](const CardModel& card) { return card->energy; });
  cards.resize(std::min(cards.size(), DeckStats::handSize));
  return cards;
}

}  // namespace

int Spread::Total() const { return std::accumulate(values.begin(), values.end(), 0); }
float Spread::Mean() const {
  return values.empty() ? 0 : static_cast<float>(Total()) / static_cast<float>(values.size());
}
int Spread::Median() const { return values.empty() ? 0 : values[values.size() / 2]; }

int Spread::Mode() const {
  int mode = 0;
  ptrdiff_t most = 0;
  for (const int value : values) {
    const ptrdiff_t count = std::ranges::count(values, value);
    if (count <= most) continue;
    most = count;
    mode = value;
  }
  return mode;
}

DeckStats::DeckStats(const CardList& deck) {
  std::ranges::copy_if(deck, std::back_inserter(cards),
                       [](const CardModel& card) { return card != nullptr; });
  for (const CardModel& card : cards) {
    power.values.push_back(card->power);
    energy.values.push_back(card->energy);
  }
  std::ranges::sort(power.values);
  std::ranges::sort(energy.values);
}

std::string DeckStats::AverageEnergy() const { return Numbers::Decimal(energy.Mean(), 1); }
std::string DeckStats::AveragePower() const { return fmt::format("{:.0f}", power.Mean()); }
std::string DeckStats::PowerPerEnergy() const {
  const int total = std::max(1, energy.Total());
  return Numbers::Decimal(static_cast<float>(power.Total()) / static_cast<float>(total), 1);
}

Counts DeckStats::Rarities() const {
  Counts counts;
  for (int tier = 0; tier <= static_cast<int>(CardRarityTier::MYTHIC); ++tier)
    counts[std::string(NameOf(static_cast<CardRarityTier>(tier)))] = 0;
  for (const CardModel& card : cards) ++counts[std::string(NameOf(card->rarityTier()))];
  return counts;
}

Counts DeckStats::Albums() const {
  Counts counts;
  for (const CardModel& card : cards) ++counts[card->albumKey];
  return counts;
}

OrderedMap<std::string, DeckStats::ByCollection> DeckStats::Breakdown() const {
  OrderedMap<std::string, ByCollection> albums;
  for (const CardModel& card : cards) albums[card->albumKey][card->collectionKey].push_back(card);
  return albums;
}

std::vector<std::pair<std::string, int>> DeckStats::Synergy() const {
  Counts albums, collections;
  const auto add = [](Counts& counts, const AbilityTarget::Criterion& criterion) {
    if (!criterion) return;
    for (const std::string& code : criterion->values) ++counts[code];
  };
  for (const CardModel& card : cards) {
    for (const Ability& ability : card->abilities) {
      if (!IsPlayers(ability.abilityTarget.targetType)) continue;
      add(albums, ability.abilityTarget.abilityTargetAlbums);
      add(collections, ability.abilityTarget.abilityTargetCollections);
    }
  }
  auto rows = MostFirst(albums);
  std::ranges::copy(MostFirst(collections), std::back_inserter(rows));
  std::erase_if(rows, [](const auto& row) { return !DatabaseManager::GetCollectionWithCode(row.first); });
  return rows;
}

CardList DeckStats::CheapestHand() const { return Hand(cards, std::less()); }
CardList DeckStats::MostExpensiveHand() const { return Hand(cards, std::greater()); }
