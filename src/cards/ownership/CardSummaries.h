#pragma once
#include "cards/db/DatabaseManager.h"
#include "cards/ownership/RWCardSummary.h"

// What a player owns, card by card, and every question about it, also those that no screen asks yet. A plain
// value: a worker gets a copy of its own. Ids come in the order in which the table first held them, unless an
// order is named; ties keep it.
class CardSummaries {
 public:
  OrderedMap<int, RWCardSummary> cardSummary;  // by card model id
  bool ownsAllCards = false;                   // a debug switch

  const RWCardSummary* GetCardSummary(int cmid) const { return cardSummary.Find(cmid); }
  bool IsCardOwned(int cmid) const { return ownsAllCards || Of(cmid).count > 0; }
  bool IsCardUnlocked(int cmid) const { return Of(cmid).Unlocked() > 0; }
  bool IsCardOwnedButLocked(int cmid) const { return Of(cmid).count > 0 && Of(cmid).Unlocked() == 0; }
  bool IsCardProtected(int cmid) const { return Of(cmid).count_protected > 0; }
  int CardsOwnedForCardModel(int cmid) const { return Of(cmid).count; }
  int CardsOwnedForCardModel(const RWCardModel& card) const { return Of(card.id).count; }
  int LockedCountForCardModel(int cmid) const { return Of(cmid).count_locked; }
  int UnlockedCountForCardModel(int cmid) const { return Of(cmid).Unlocked(); }
  int ProtectedCountForCardModel(int cmid) const { return Of(cmid).count_protected; }

  int OwnedCountForCollection(const CardList& cards) const;
  // From 0 to 1; 0 when there are no cards.
  float CardModelsPercentageCompletion(const CardList& cards) const;
  float CollectionPercentageCompletion(int collectionId) const;

  std::vector<int> GetOwnedCMIDs() const;  // fewest copies first
  std::vector<int> GetUnownedCMIDs() const;
  CardList GetOwnedCardModels() const;
  std::vector<int> GetCountSortedCMIDs() const;
  std::vector<int> GetDuplicateCMIDs() const;  // fewest copies first
  std::vector<int> GetUnlockedCMIDs() const;
  std::vector<int> GetUnlockedDuplicateCMIDs() const;
  std::vector<int> GetProtectedCMIDs() const;
  std::vector<int> GetDateReceivedSortedCMIDs() const;  // newest first
  std::vector<int> GetLastModifiedSortedCMIDs() const;  // newest first
  std::vector<int> GetNewCardCMIDs(int64_t now) const;
  // One group after another; 5 stands for 5 and more.
  std::vector<int> GetCMIDsByCount(const std::vector<int>& counts) const;
  // Spare copies; counting may stop once there are `cutoff`.
  int GetDuplicateCount(int cutoff = -1) const;

  // Of cards that are to be given away, with one entry for each copy: how many protected copies have to be
  // released for that, and which cards are then gone.
  OrderedMap<int, int> ProtectedAmong(const std::vector<int>& given) const;
  std::vector<int> LastAmong(const std::vector<int>& given) const;

  float GetFusionProgress(int cmid) const { return Of(cmid).FusionProgress(); }
  // How far an ingredient's copies go towards the next card of its family.
  float GetUpgradeProgress(int cmid) const;

 private:
  const RWCardSummary& Of(int cmid) const;
  template <class Condition>
  std::vector<int> Ids(const Condition& condition) const;
  template <class Condition, class Order>
  std::vector<int> Ids(const Condition& condition, const Order& order) const;
};
