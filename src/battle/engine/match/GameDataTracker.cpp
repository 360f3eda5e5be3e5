#include "battle/engine/match/GameDataTracker.h"

#include "engine/data/Unicode.h"

namespace {

std::string LowerName(auto value) { return ToLower(NameOf(value)); }

// Each record with only the members that are asked for.
Json Excerpts(const Json& records, std::initializer_list<const char*> members) {
  Json excerpts = Json::array();
  for (const Json& record : records) {
    Json excerpt = Json::object();
    for (const char* member : members)
      if (const Json* value = FindMember(record, member)) excerpt[member] = *value;
    excerpts.push_back(std::move(excerpt));
  }
  return excerpts;
}

}  // namespace

void GameDataTracker::UpdateCardPlayedForQuests(const GameCard& card) {
  const RWCardModel& model = *card.cardModel;
  Json abilities = Json::array();
  for (const Ability& ability : model.abilities)
    abilities.push_back({{"type", LowerName(ability.abilityEffect)}});
  const Json record = {{"album", model.albumKey},
                       {"power", card.GetCurrentPower()},
                       {"energy", card.GetCurrentEnergy()},
                       {"arenaBonus", card.environmentBonus},
                       {"rarity", LowerName(model.rarityTier())},
                       {"code", model.code},
                       {"collection", model.collectionKey},
                       {"abilities", std::move(abilities)}};
  playCardActions.push_back(record);
  currentTurnCards.push_back(record);
  currentRoundCards.push_back(record);
}

void GameDataTracker::TurnPlayed() {
  constexpr int64_t millisecondsPerSecond = 1000;
  const int64_t milliseconds = std::max<int64_t>(turnEndTime - turnStartTime, 0);
  playTurnActions.push_back({{"score", turnScore},
                             {"win", turnWon},
                             {"cardCount", currentTurnCards.size()},
                             {"time", (milliseconds + millisecondsPerSecond - 1) / millisecondsPerSecond},
                             {"cards", Excerpts(currentTurnCards, {"rarity", "album"})}});
  if (currentTurnCards.empty()) {
    turnsSkipped++;
    totalTurnsSkipped++;
  }
  currentTurnCards.clear();
  turnWon = false;
  turnStartTime = turnEndTime = 0;
}

void GameDataTracker::RoundPlayed(const std::string& boostedAlbum) {
  Json record = {{"gameType", GameStaticData::NameOf(gameType)},
                 {"win", roundWon},
                 {"album", boostedAlbum},
                 {"turnsSkipped", turnsSkipped}};
  if (match.roundNumber == 0) record["wonFirst"] = roundWon;
  record["cards"] = Excerpts(currentRoundCards, {"rarity", "power", "album"});
  playRoundActions.push_back(std::move(record));
  currentRoundCards.clear();
  roundWon = false;
  turnsSkipped = 0;
}

void GameDataTracker::GamePlayed(bool won, bool usingCustomRules, const std::vector<std::string>& deck) {
  Json record = {{"win", won},
                 {"gameType", GameStaticData::NameOf(gameType)},
                 {"roundCount", match.roundNumber + 1},
                 {"turnsSkipped", totalTurnsSkipped},
                 {"cardCount", playCardActions.size()},
                 {"customRules", usingCustomRules},
                 {"suddenDeathEnd", suddenDeathTurnEnd}};
  if (!playRoundActions.empty())
    if (const Json* wonFirst = FindMember(playRoundActions.front(), "wonFirst"))
      record["wonFirst"] = *wonFirst;
  Json cards = Json::array();
  for (const std::string& code : deck) {
    const auto model = match.catalogue->GetCardModelWithCode(code);
    if (!model) continue;
    cards.push_back({{"album", model->albumKey},
                     {"rarity", LowerName(model->rarityTier())},
                     {"collection", model->collectionKey},
                     {"code", model->code}});
  }
  record["deck"] = std::move(cards);
  if (!playTurnActions.empty()) record["turn"] = playTurnActions;
  record["rainbowDeck"] = match.myPlayerValues.DeckAlbumCount() > 5;
  playGameActions.push_back(std::move(record));
  totalTurnsSkipped = 0;
}

void GameDataTracker::ComboPlayed(const std::string& comboName) {
  playCombosActions.push_back({{"name", comboName}});
}

void GameDataTracker::TauntSent(const std::string& type) {
  if (playTauntsActions.empty()) playTauntsActions.push_back({{"type", type}});
}

Json GameDataTracker::TaskEvents() const {
  const auto event = [](const char* action, const Json& records) {
    return Json{{"action", action}, {"actionData", records}};
  };
  if (gameType == GameStaticData::GameType::FRIEND)
    return Json::array({event("playFriendGame", playGameActions)});
  return Json::array({event("playCard", playCardActions), event("playGame", playGameActions),
                      event("playRound", playRoundActions), event("playTurn", playTurnActions),
                      event("combo", playCombosActions), event("sendTaunt", playTauntsActions)});
}
