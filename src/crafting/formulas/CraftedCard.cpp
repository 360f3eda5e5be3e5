#include "crafting/formulas/CraftedCard.h"

#include "app/AppStaticData.h"
#include "cards/db/DatabaseManager.h"
#include "crafting/formulas/CraftingRequests.h"
#include "progression/tasks/TasksManager.h"

namespace {

std::string RarityOf(const RWCardModel& card) {
  constexpr const char* rarities[] = {"common",      "rare",   "epic",  "legendary", "fusion",
                                      "ultrafusion", "mythic", "world", "fabled"};
  return rarities[static_cast<size_t>(card.rarityTier())];
}

// The screen that the card was made on stays below.
void Show(const RWCardModel& card, const ClaimFusionResponse& claim, const char* scene) {
  AppStaticData& next = AppStaticData::Get();
  next.fusionCardModelID = std::to_string(card.id);
  next.craftingBackground = claim.backgroundImage;
  World::Current().scenes.Load(scene, SceneMode::Add);
}

}  // namespace

void CraftedCard::Reveal(const ClaimFusionResponse& claim, const std::vector<std::string>& ingredients) {
  const CardModel card = DatabaseManager::GetCardModel(claim.CardMade());
  if (!card) return;
  Json used = Json::array();
  for (const std::string& code : ingredients) used.push_back({{"code", code}});
  TasksManager::Report(TasksManager::CRAFT, {{"album", card->albumKey},
                                             {"rarity", RarityOf(*card)},
                                             {"acquireType", card->acquireType},
                                             {"code", card->code},
                                             {"ingredients", std::move(used)}});
  Show(*card, claim, "CraftingFusionCreationScene");
}

void CraftedCard::RevealFusion(const ClaimFusionResponse& claim, const FusionFormulaResponse& formula) {
  const CardModel card = DatabaseManager::GetCardModel(claim.CardMade());
  if (!card) return;
  TasksManager::Report(TasksManager::FUSE, {{"code", card->code}, {"rarity", RarityOf(*card)}});
  auto& ingredients = AppStaticData::Get().fusionIngredients;
  ingredients.clear();
  for (const auto& [id, copies] : formula.card_model) ingredients.emplace_back(id, copies.required);
  Show(*card, claim, "FusionCreationScene");
}
