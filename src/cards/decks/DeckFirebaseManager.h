#pragma once
#include <functional>
#include <optional>

#include "cards/ownership/RWDeck.h"
#include "engine/core/Component.h"
#include "services/LiveDatabase.h"

// A player's decks as they were read.
struct LoadedDecks {
  std::vector<RWDeck> decks;  // played last first
  int validDecksCount = 0;    // those that could be played, whatever their name
  std::optional<RWDeck> selectedDeck;
  bool failed = false;  // nobody knows which decks there are
};

// Reads and writes the signed-in player's decks in the live database. Nobody else does.
class DeckFirebaseManager {
 public:
  using Loaded = std::function<void(const LoadedDecks&)>;
  using Written = std::function<void(bool)>;

  // Answers once. The selected deck becomes the player's current one; without any, there is none.
  static void FetchFirebaseDecks(Loaded done);

  // A deck without a key gets one at once, so that trying again doesn't make a second deck.
  static void WriteDeckToFirebase(RWDeck& deck, Written done);
  // For a screen that waits behind a loading view. When the player goes back it counts as failed, and may be
  // tried again.
  static void WriteDeckToFirebase(Component& screen, RWDeck& deck, Written done);
  // A write that wasn't answered in time still arrives when the network is back. Whoever gives it up calls
  // this: the deck becomes what it was before, and a new one goes.
  static void GiveUpWrite(const std::string& key, const std::optional<RWDeck>& before);
  static void DeleteFirebaseDeck(const std::string& key);
  static void UpdateLastPlayedForDeck(const std::string& key);
  // The first deck of a new player; it is the current one at once.
  static RWDeck SetInitialDeck(std::vector<int> cards, Written done = {});

  // Empty while nobody is signed in.
  static DataReference Node();

 private:
  // Also tidies the node: what is no deck goes, a deck from the time when players had only one moves in with
  // the others, and a deck that can't be read stays where it is.
  static LoadedDecks ReadNode(const Json& node);
};
