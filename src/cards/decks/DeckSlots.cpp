#include "cards/decks/DeckSlots.h"

#include "cards/decks/DeckAutoComplete.h"
#include "cards/ownership/CardSummaryManager.h"
#include "cards/ownership/RWDeck.h"

void DeckSlots::Load(const std::vector<int>& cards) {
  slots = cards;
  slots.resize(std::max(slots.size(), static_cast<size_t>(RWDeck::DeckSize())));
  loaded = slots;
  before.reset();
  selected = noSlot;
}

CardModel DeckSlots::At(int slot) const {
  if (slot < 0 || static_cast<size_t>(slot) >= slots.size()) return nullptr;
  const int id = slots[static_cast<size_t>(slot)];
  return id == 0 ? nullptr : DatabaseManager::GetCardModel(id);
}

CardList DeckSlots::Cards() const {
  CardList cards;
  for (int slot = 0; slot < static_cast<int>(slots.size()); ++slot) cards.push_back(At(slot));
  return cards;
}

int DeckSlots::SlotOf(int card) const {
  const auto found = std::ranges::find(slots, card);
  return card == 0 || found == slots.end() ? noSlot : static_cast<int>(found - slots.begin());
}

bool DeckSlots::Holds(int slot) const {
  const CardModel card = At(slot);
  const auto owned = CardSummaryManager::Instance();
  return card && (!owned || owned->IsCardOwned(card->id));
}

int DeckSlots::Count() const {
  int count = 0;
  for (int slot = 0; slot < static_cast<int>(slots.size()); ++slot) count += Holds(slot);
  return count;
}

int DeckSlots::FirstFree() const {
  for (int slot = 0; slot < static_cast<int>(slots.size()); ++slot)
    if (!At(slot)) return slot;
  for (int slot = 0; slot < static_cast<int>(slots.size()); ++slot)
    if (!Holds(slot)) return slot;
  return noSlot;
}

// --- Changes ---

template <class Work>
void DeckSlots::Do(const Work& work) {
  std::vector<int> old = slots;
  work();
  if (slots == old) return;
  before = std::move(old);
}

void DeckSlots::Change(const std::vector<int>& cards) {
  Do([&] {
    slots = cards;
    slots.resize(std::max(slots.size(), loaded.size()));
  });
}

void DeckSlots::Undo() {
  if (!before) return;
  slots = std::move(*before);
  before.reset();
  selected = noSlot;
}

bool DeckSlots::Add(const RWCardModel& card) {
  if (Has(card.id)) {
    Remove(card.id);
    return true;
  }
  const int slot = selected == noSlot ? FirstFree() : selected;
  selected = noSlot;
  if (slot != noSlot) Put(card, slot);
  return slot != noSlot;
}

void DeckSlots::Put(const RWCardModel& card, int slot) {
  if (Has(card.id)) return Move(SlotOf(card.id), slot);
  Do([&] { slots.at(static_cast<size_t>(slot)) = card.id; });
}

void DeckSlots::Move(int from, int to) {
  Do([&] { std::swap(slots.at(static_cast<size_t>(from)), slots.at(static_cast<size_t>(to))); });
}

void DeckSlots::Remove(int card) {
  const int slot = SlotOf(card);
  if (slot != noSlot) Do([&] { slots[static_cast<size_t>(slot)] = 0; });
}

void DeckSlots::ClearAll() {
  Do([&] { std::ranges::fill(slots, 0); });
}

template <class Before>
void DeckSlots::Sort(const Before& isBefore) {
  Do([&] {
    std::ranges::stable_sort(slots, [&](int a, int b) {
      const CardModel first = DatabaseManager::GetCardModel(a), second = DatabaseManager::GetCardModel(b);
      return first && second ? isBefore(*first, *second) : first != nullptr && !second;
    });
  });
}

void DeckSlots::SortByRarity() {
  Sort([](const RWCardModel& a, const RWCardModel& b) { return a.rarityTier() > b.rarityTier(); });
}

void DeckSlots::SortByAlbum() {
  Sort([](const RWCardModel& a, const RWCardModel& b) {
    return a.albumKey == b.albumKey ? a.collectionKey < b.collectionKey : a.albumKey > b.albumKey;
  });
}

void DeckSlots::AutoComplete(const CardList& candidates) {
  Do([&] {
    CardList kept = Cards();
    for (size_t slot = 0; slot < kept.size(); ++slot)
      if (!Holds(static_cast<int>(slot))) kept[slot] = nullptr;
    for (const CardModel& card : DeckAutoComplete::Choose(kept, candidates))
      slots[static_cast<size_t>(FirstFree())] = card->id;
  });
  selected = noSlot;
}
