#pragma once
#include "cards/ownership/CardSummaries.h"
#include "engine/core/Ref.h"

class CardCacheFile;
class Customer;

// The signed-in player's ownership table: kept in a file between sessions, and brought up to date after
// every action that changes what the player owns, whoever's it is. Main thread only; a worker gets a
// snapshot.
//
//   if (CardSummaryManager::Instance()->IsCardOwned(card->id)) ...
class CardSummaryManager : public CardSummaries, public Referable {
 public:
  using Done = std::function<void(bool)>;
  using CardSummaries::GetCardSummary;

  // Null while nobody is signed in.
  static CardSummaryManager* Instance();
  explicit CardSummaryManager(Customer& customer);

  // Reads the file, then fetches what changed since. Always ends with true.
  void GetCardSummary(Done done);
  // Fetches what changed.
  void UpdateCardSummary(Done updated);
  // Fetches everything.
  void RefreshCardSummary(Done updated);
  // The catalogue first, so that every card owned is known.
  void UpdateCardSummaryAndCardModels(Done updated);
  // Writes the file and empties the table; when the game quits.
  void ClearCardSummary();
  // For a card just seen in a pack, until the next update tells the truth.
  void SetCardOwnedIfNotAlready(int cmid);

  std::shared_ptr<const CardSummaries> Snapshot() const {
    return std::make_shared<const CardSummaries>(*this);
  }

  // Takes an answer of the backend. Throws DataError at the first row that makes no sense; those before it
  // stay.
  void ReadAnswer(const Json& answer);
  int64_t modifiedTimestamp = 0;  // what changed later is yet to be fetched
  Event<> changed;                // an answer has brought something new

 private:
  const Customer& customer;
  CardCacheFile File() const;
};
