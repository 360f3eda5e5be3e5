#pragma once
#include <optional>

#include "cards/db/DatabaseManager.h"

// The cards of a deck while it is built, without a screen. A card stands in it at most once. Each change can
// be taken back by one undo, whatever it was.
//
//   slots.Load(deck.cards);
//   slots.Select(3);
//   slots.Add(*card);      // into slot 3; taps on further cards go to the slots that are free
//   deck.cards = slots.Ids();
class DeckSlots {
 public:
  static constexpr int noSlot = -1;

  // Never fewer slots than a deck has, and never fewer than the deck's cards: none is ever dropped.
  void Load(const std::vector<int>& cards);
  void Change(const std::vector<int>& cards);  // as saved work that goes on

  size_t Size() const { return slots.size(); }
  CardModel At(int slot) const;  // null for an empty slot
  CardList Cards() const;        // by slot, with nulls
  int SlotOf(int card) const;    // noSlot when it isn't in the deck
  bool Has(int card) const { return SlotOf(card) != noSlot; }
  // A card that the player no longer owns keeps its slot until another one takes it, and doesn't count.
  int Count() const;
  bool IsFull() const { return Count() == static_cast<int>(slots.size()); }
  // What a save keeps. A card that this device's catalogue lacks counts as an empty slot but keeps its place.
  const std::vector<int>& Ids() const { return slots; }

  // Where the next card goes: a filled slot's card is then replaced. Without one it goes to the first free
  // slot.
  void Select(int slot) { selected = slot; }
  int Selected() const { return selected; }

  // Takes it out when it is in the deck already. False when there is no room.
  bool Add(const RWCardModel& card);
  void Put(const RWCardModel& card, int slot);  // dropped there; one that is in the deck changes places
  void Move(int from, int to);                  // two slots change places
  void Remove(int card);
  void ClearAll();
  void SortByRarity();
  void SortByAlbum();
  // Fills what is free with the best of these cards.
  void AutoComplete(const CardList& candidates);

  bool CanUndo() const { return before.has_value(); }
  void Undo();

  bool ChangesMade() const { return slots != loaded; }

 private:
  std::vector<int> slots, loaded;
  std::optional<std::vector<int>> before;
  int selected = noSlot;

  bool Holds(int slot) const;  // a card that can be played
  template <class Work>
  void Do(const Work& work);
  template <class Before>
  void Sort(const Before& isBefore);
  int FirstFree() const;
};
