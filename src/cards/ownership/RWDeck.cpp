#include "cards/ownership/RWDeck.h"

#include "app/AppStaticData.h"
#include "app/RemoteConfigVariablesManager.h"
#include "cards/db/DatabaseManager.h"
#include "cards/ownership/CardSummaryManager.h"
#include "services/WebAddress.h"

namespace {

const std::string& FirstOf(std::initializer_list<const std::string*> values, const std::string& otherwise) {
  for (const std::string* value : values)
    if (!value->empty()) return *value;
  return otherwise;
}

}  // namespace

int RWDeck::DeckSize() { return std::clamp(RemoteConfigVariablesManager::GetIntVariable("deckSize"), 1, 60); }

RWDeck RWDeck::CopyOf(std::string name, const std::vector<int>& cards) {
  RWDeck copy;
  copy.name = std::move(name);
  for (const int id : cards) {
    if (copy.cards.size() == static_cast<size_t>(DeckSize())) break;
    const bool repeated = std::ranges::find(copy.cards, id) != copy.cards.end();
    copy.cards.push_back(repeated || !DatabaseManager::GetCardModel(id) ? 0 : id);
  }
  return copy;
}

CardList RWDeck::DeckCardModels() const {
  CardList models;
  for (const int id : cards) models.push_back(id == 0 ? nullptr : DatabaseManager::GetCardModel(id));
  return models;
}

std::vector<std::string> RWDeck::DeckCodes() const {
  std::vector<std::string> codes;
  for (const CardModel& card : DeckCardModels()) codes.push_back(card ? card->code : "");
  return codes;
}

float RWDeck::GetStrength() const {
  float strength = 0;
  for (const CardModel& card : DeckCardModels())
    if (card) strength += card->matchValue;
  return strength;
}

bool RWDeck::AllCardsOwned() const {
  const auto owned = CardSummaryManager::Instance();
  return owned && std::ranges::all_of(cards, [&](int id) { return owned->IsCardOwned(id); });
}

bool RWDeck::DeckIsComplete() const {
  return !name.empty() && cards.size() >= static_cast<size_t>(DeckSize()) &&
         std::ranges::find(cards, 0) == cards.end() && AllCardsOwned();
}

// --- Cosmetics ---

std::string RWDeck::Sleeve() const {
  return FirstOf({&deck_sleeve_v2, &deck_sleeve, &image}, DeckCosmetics::standardSleeve);
}
std::string RWDeck::CardBack() const {
  return FirstOf({&card_back_v2, &card_back}, DeckCosmetics::classicCardBack);
}
std::string RWDeck::GameCardBack() const {
  return FirstOf({&card_back_game_v2, &card_back_game}, std::string(DeckCosmetics::classicCardBack) + "Game");
}

std::string DeckCosmetics::SleevePicture(const std::string& key, char quality) {
  if (const auto cosmetic = DatabaseManager::GetNonConWithKey(key)) return cosmetic->filekey + "_" + quality;
  return fmt::format("{}/deck_sleeve_images/{}_3_{}.png", AppStaticData::Get().cdnPath(),
                     EncodeAddressPart(key), quality);
}

std::string DeckCosmetics::CardBackPicture(const std::string& key) {
  if (const auto cosmetic = DatabaseManager::GetNonConWithKey(key)) return cosmetic->filekey + "_r";
  return fmt::format("{}/card_backs/{}.png", AppStaticData::Get().cdnPath(), EncodeAddressPart(key));
}

std::string DeckCosmetics::GameCardBackPicture(const std::string& cardBackKey, char quality) {
  if (const auto cosmetic = DatabaseManager::GetNonConWithKey(cardBackKey))
    return ValueOr(cosmetic->assetsDictionary, "img_game_premium", "") + "_" + quality;
  return fmt::format("{}/game_card_backs/{}Game.png", AppStaticData::Get().cdnPath(),
                     EncodeAddressPart(cardBackKey));
}
