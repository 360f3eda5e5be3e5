#include "crafting/CraftedCard.h"

#include "app/AppStaticData.h"
#include "cards/db/DatabaseManager.h"
#include "crafting/CraftingRecords.h"
#include "engine/data/Unicode.h"
#include "matches/BattleRequests.h"

static void SendTaskUpdate(const RWCardModel& card, const std::vector<std::string>& ingredients) {
  constexpr const char* rarities[] = {"common",      "rare",   "epic",  "legendary", "fusion",
                                      "ultrafusion", "mythic", "world", "fabled"};
  Json used = Json::array();
  for (const std::string& code : ingredients) used.push_back({{"code", code}});
  const Json detail = {{"album", card.albumKey},
                       {"rarity", rarities[static_cast<size_t>(card.rarityTier())]},
                       {"acquireType", card.acquireType},
                       {"code", card.code},
                       {"ingredients", std::move(used)}};
  Send<TaskEventsRequest>(Json::array({Json{{"action", "craft"}, {"actionData", Json::array({detail})}}}));
}

void CraftedCard::Reveal(const ClaimFusionResponse& claim, const std::vector<std::string>& ingredients) {
  const CardModel card = DatabaseManager::GetCardModel(claim.CardMade());
  if (!card) return;
  SendTaskUpdate(*card, ingredients);
  AppStaticData& next = AppStaticData::Get();
  next.fusionCardModelID = std::to_string(card->id);
  next.craftingBackground = claim.backgroundImage;
  World::Current().scenes.Load("CraftingFusionCreationScene", SceneMode::Add);
}
