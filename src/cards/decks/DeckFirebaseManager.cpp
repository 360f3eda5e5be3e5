#include "cards/decks/DeckFirebaseManager.h"

#include "account/Customer.h"
#include "app/AnalyticsManager.h"
#include "battle/engine/records/GameStaticData.h"
#include "cards/decks/DeckName.h"
#include "engine/core/Answer.h"
#include "engine/data/Log.h"
#include "services/Services.h"
#include "ui/overlay/LoadingView.h"

namespace {

// What the node of a deck holds.
Json Stored(const RWDeck& deck) {
  Json node = {{"name", deck.name}, {"image", deck.image},           {"cards", deck.cards},
               {"key", deck.key},   {"lastPlayed", deck.lastPlayed}, {"created", deck.created}};
  const auto add = [&](const char* member, const std::string& old, const std::string& current) {
    node[current.empty() ? member : std::string(member) + "_v2"] = current.empty() ? old : current;
  };
  add("card_back", deck.card_back, deck.card_back_v2);
  add("deck_sleeve", deck.deck_sleeve, deck.deck_sleeve_v2);
  add("card_back_game", deck.card_back_game, deck.card_back_game_v2);
  for (auto member = node.begin(); member != node.end();) {
    const bool empty = member->is_null() || (member->is_string() && member->get<std::string>().empty());
    member = empty ? node.erase(member) : std::next(member);
  }
  return node;
}

std::optional<RWDeck> Read(const Json& stored) {
  try {
    auto deck = FromJson<RWDeck>(stored);
    if (deck.image.starts_with("deckImage")) deck.image = DeckCosmetics::standardSleeve;
    return deck;
  } catch (const DataError& error) {
    LogWarning("Error parsing deck json: {}", error.what());
    return std::nullopt;
  }
}

// Players once had a single deck, whose members lay directly in the node.
void MoveOldDeck(const Json& node, std::vector<RWDeck>& decks) {
  Json changes = Json::object(), old = Json::object();
  for (const auto& [name, value] : node.items()) {
    if (value.is_object()) continue;
    old[name] = value;
    changes[name] = nullptr;
  }
  if (changes.empty()) return;
  auto deck = FindMember(old, "cards") ? Read(old) : std::nullopt;
  if (deck) {
    deck->key = DeckFirebaseManager::Node().Push().Key();
    changes[deck->key] = Stored(*deck);
    decks.push_back(std::move(*deck));
  }
  DeckFirebaseManager::Node().Update(changes);
}

bool IsKey(const std::string& key) { return !key.empty() && key.find('/') == std::string::npos; }

Routine WaitForWrite(Answer<bool> written, DeckFirebaseManager::Written done) {
  const LoadingView loading;
  co_await loading.For(written);
  done(written.Ready() && written.Value());
}

}  // namespace

DataReference DeckFirebaseManager::Node() {
  const Customer* player = Customer::Instance();
  if (!player || !IsKey(player->custId)) return {};
  return Services::Current().database.Reference("deckV2/" + player->custId);
}

void DeckFirebaseManager::FetchFirebaseDecks(Loaded done) {
  const DataReference node = Node();
  if (!node) return done({.failed = true});
  node.KeepSynced(true);
  const Ref<Customer> player = Customer::Instance();
  node.Read([done = std::move(done), player,
             known = player->deck ? player->deck->key : ""](const DataSnapshot& snapshot) {
    if (!player || !snapshot.error.empty()) return done({.failed = true});
    const LoadedDecks loaded = ReadNode(snapshot.value);
    // The first one may have been made since we asked, and whoever is about to play needs theirs.
    const bool isGone = player->deck && player->deck->key == known && !GameStaticData::gameConfig;
    if (loaded.selectedDeck || isGone) player->deck = loaded.selectedDeck;
    done(loaded);
  });
}

LoadedDecks DeckFirebaseManager::ReadNode(const Json& node) {
  LoadedDecks loaded;
  if (!node.is_object()) return loaded;
  for (const auto& [key, stored] : node.items()) {
    if (!stored.is_object()) continue;
    if (!FindMember(stored, "cards")) {
      DeleteFirebaseDeck(key);
      continue;
    }
    auto deck = Read(stored);
    if (!deck) continue;
    deck->key = key;
    loaded.decks.push_back(std::move(*deck));
  }
  MoveOldDeck(node, loaded.decks);
  if (loaded.decks.empty()) return loaded;

  loaded.validDecksCount = static_cast<int>(std::ranges::count_if(loaded.decks, [](const RWDeck& deck) {
    return deck.cards.size() == static_cast<size_t>(RWDeck::DeckSize()) && deck.AllCardsOwned();
  }));
  std::ranges::stable_sort(loaded.decks, std::greater(), &RWDeck::lastPlayed);
  const std::string selected = Customer::Instance()->SelectedDeckKey();
  const auto found = std::ranges::find(loaded.decks, selected, &RWDeck::key);
  loaded.selectedDeck = found == loaded.decks.end() ? loaded.decks.front() : *found;
  return loaded;
}

void DeckFirebaseManager::WriteDeckToFirebase(RWDeck& deck, Written done) {
  const DataReference node = Node();
  if (!node) return done(false);
  const bool isNew = deck.key.empty();
  if (isNew) deck.key = node.Push().Key();
  AnalyticsManager::SendGenericAnalyticsEvent(isNew ? "create_deck" : "edit_deck");
  node.Child(deck.key).Set(Stored(deck), [done = std::move(done)](bool written) {
    if (!written) LogWarning("Deck failed to be updated");
    if (done) done(written);
  });
}

void DeckFirebaseManager::WriteDeckToFirebase(Component& screen, RWDeck& deck, Written done) {
  const Answer<bool> written;
  WriteDeckToFirebase(deck, written);
  screen.StartRoutine(WaitForWrite(written, std::move(done)));
}

void DeckFirebaseManager::GiveUpWrite(const std::string& key, const std::optional<RWDeck>& before) {
  if (!before) return DeleteFirebaseDeck(key);
  const DataReference node = Node();
  if (node && IsKey(key)) node.Child(key).Set(Stored(*before));
}

void DeckFirebaseManager::DeleteFirebaseDeck(const std::string& key) {
  const DataReference node = Node();
  if (node && IsKey(key)) node.Child(key).Remove();
}

void DeckFirebaseManager::UpdateLastPlayedForDeck(const std::string& key) {
  const DataReference node = Node();
  if (node && IsKey(key)) node.Child(key).Child("lastPlayed").Set(ServerTimestamp());
}

RWDeck DeckFirebaseManager::SetInitialDeck(std::vector<int> cards, Written done) {
  RWDeck deck;
  deck.name = DeckName::ofFirst;
  deck.cards = std::move(cards);
  deck.image = "newDeckImage1";
  WriteDeckToFirebase(deck, std::move(done));
  if (Customer* player = Customer::Instance()) player->deck = deck;
  return deck;
}
