#include "cards/model/RWCardModel.h"

namespace {

RWCardModel Sync(std::string_view attributes, std::string_view fuseReady = "null") {
  const std::string array = fmt::format(
      R"(["Orca", 12, 2, 7, 0, {}, {{"img": "ab12"}}, 41.5, {}, "REEF", "SEA"])", fuseReady, attributes);
  return RWCardModel::FromSyncArray(5, ParseJson(array), 99);
}

TEST(RWCardModel, ReadsASyncArray) {
  const RWCardModel card = Sync(R"({"code": "S05", "power": "7", "energy": 2.0, "rarity_tier": null,
    "abilityPlaintextV2": "", "abilityPlaintext": "old text", "formula_id": [57, 9], "tags": "[\"fish\"]",
    "comboComponents": ["S01", "S05"], "ability": {"2": {"effect": 1, "value": 2}, "1": {"effect": 1, "value": 1}}})",
                                R"({"12": 1, "30": 1})");
  EXPECT_EQ(card.id, 5);
  EXPECT_EQ(card.code, "S05");
  EXPECT_EQ(card.cid, 12);
  EXPECT_EQ(card.modified, 99);
  EXPECT_FLOAT_EQ(card.matchValue, 41.5f);
  EXPECT_EQ(card.power, 7);
  EXPECT_EQ(card.energy, 2);
  EXPECT_EQ(card.abilityText, "old text");
  EXPECT_TRUE(card.IsFusion());
  EXPECT_EQ(card.formulaID, 57);
  EXPECT_EQ(card.componentFormulaID, "12");
  EXPECT_EQ(card.GetAsset("img"), "ab12");
  EXPECT_EQ(card.tags, std::vector<std::string>{"fish"});
  EXPECT_EQ(card.comboTrigger->comboComponents.size(), 2u);
  ASSERT_EQ(card.abilities.size(), 2u);
  EXPECT_EQ(card.abilities[0].abilityValue, 1);  // equal effects keep the order of their keys
}

TEST(RWCardModel, JsonRebuildsWhatIsDerived) {
  const auto card = FromJson<RWCardModel>(ParseJson(
      R"({"id": 3, "albumAbbreviation": "SEA", "attributes": {"code": "S03", "ability": [{"effect": 5}, {}]}})"));
  EXPECT_EQ(card.albumKey, "SEA");
  ASSERT_EQ(card.abilities.size(), 2u);
  EXPECT_EQ(card.abilities[0].abilityEffect, AbilityEffectEnum::POWER);  // ordered by effect
}

TEST(RWCardModel, RarityTierComesFromTheTable) {
  RWCardModel card;
  card.rarity = 4;
  EXPECT_EQ(card.rarityTier(), CardRarityTier::FUSION);
  CardRaritySO::tiersList = {CardRarityTier::RARE};
  EXPECT_EQ(card.rarityTier(), CardRarityTier::COMMON);
  card.rarity = 0;
  EXPECT_EQ(card.rarityTier(), CardRarityTier::RARE);
  CardRaritySO::tiersList.clear();
}

TEST(RWCardModel, SurvivesUnusableTexts) {
  EXPECT_TRUE(Sync(R"({"ability": "not json", "tags": 4, "comboComponents": null})").abilities.empty());
  EXPECT_EQ(RWCardModel::FromSyncArray(1, ParseJson("[]"), 0).name, "");
}

}  // namespace
