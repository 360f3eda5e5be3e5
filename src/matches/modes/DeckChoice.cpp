#include "matches/modes/DeckChoice.h"

#include "cards/decks/DeckAutoComplete.h"
#include "cards/decks/DeckFirebaseManager.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/core/World.h"

void DeckChoice::Open(GameStaticData::GameType gameType, const LeagueRules& rules) {
  GameStaticData::ClearData();
  GameStaticData::gameConfig = std::make_shared<GameConfig>();
  GameConfig& config = *GameStaticData::gameConfig;
  config.gameType = gameType;
  config.gameRules = rules;
  config.noobThreshold = static_cast<int>(rules.noobThreshold);
  config.firstSearchTolerance = static_cast<int>(rules.firstSearchTolerance);
  config.secondSearchTolerance = static_cast<int>(rules.secondSearchTolerance);
  World::Current().scenes.Load("DecksScene", SceneMode::Add);
}

void DeckChoice::GiveFirstDeck() {
  DeckFirebaseManager::FetchFirebaseDecks([](const LoadedDecks& loaded) {
    const auto owned = CardSummaryManager::Instance();
    if (loaded.failed || !loaded.decks.empty() || !owned) return;
    const auto size = static_cast<size_t>(RWDeck::DeckSize());
    std::vector<int> cards;
    for (const CardModel& card : DeckAutoComplete::Choose(CardList(size), owned->GetOwnedCardModels()))
      cards.push_back(card->id);
    if (cards.size() == size) DeckFirebaseManager::SetInitialDeck(cards);
  });
}
