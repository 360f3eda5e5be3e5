#pragma once
#include "cards/model/Ability.h"
#include "engine/data/Records.h"

// One card design of the catalogue: a row of the local card table, and what every card view, card list and
// battle reads.
struct RWCardModel {
  static constexpr const char* primaryKey = "id";
  static constexpr int publishedStatus = 2;

  int id = 0;
  std::string name;
  int ccid = 0;
  int cid = 0;  // the collection's id
  std::string code;
  int status = 0;
  int formulaID = 0;  // the fusion formula that produces this card
  int64_t modified = 0;
  int rarity = 0;  // as the backend numbers it; see rarityTier()
  int power = 0;
  int energy = 0;
  std::string componentFormulaID;  // the fusion formula that consumes this card
  float matchValue = 0;
  std::string dyk;
  std::string abilityTitle;
  std::string abilityText;
  bool abilityFormatCentre = false;
  std::string albumKey;
  std::string collectionKey;
  std::string acquireType;
  std::string comboName;
  int cardRank = 0;
  std::string cardFamily;
  std::string attributes;  // JSON object text
  std::string assets;      // JSON object text: asset name to image file key

  // JSON texts; the setters below also rebuild what is derived from them.
  std::string abilityString;
  std::string comboString;
  std::string tagString;
  std::string fuseReady;

  // Derived.
  std::vector<Ability> abilities;
  std::optional<ComboTrigger> comboTrigger;
  std::vector<std::string> tags;

  // One card of a sync page: an array whose positions have fixed meanings.
  static RWCardModel FromSyncArray(int id, const Json& card, int64_t maxTimestamp);

  void SetAbilityString(std::string text);
  void SetComboString(std::string text);
  void SetTagString(std::string text);
  void SetFuseReady(std::string text);

  void WriteDBDataFromAttributes();
  std::string GetAttribute(std::string_view key) const;
  std::string GetAsset(std::string_view key) const;
  CardRarityTier rarityTier() const { return CardRaritySO::TierOf(rarity); }
  bool IsFusion() const { return formulaID != 0; }
  bool IsComponent() const { return !componentFormulaID.empty(); }
  bool AreAbilitiesPositionDependent() const;
  void SortAbilitiesByEffect();

  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("name", name);
    v("ccid", ccid);
    v("cid", cid);
    v("code", code);
    v("status", status, MemberUse::JsonOnly);
    v("formulaID", formulaID);
    v("modified", modified);
    v("rarity", rarity);
    v("power", power);
    v("energy", energy);
    v("componentFormulaID", componentFormulaID);
    v("matchValue", matchValue);
    v("dyk", dyk);
    v("abilityTitle", abilityTitle);
    v("abilityText", abilityText);
    v("abilityFormatCentre", abilityFormatCentre);
    v("albumKey", albumKey, MemberUse::ColumnOnly);
    v("albumAbbreviation", albumKey, MemberUse::JsonOnly);
    v("collectionKey", collectionKey, MemberUse::ColumnOnly);
    v("collectionAbbreviation", collectionKey, MemberUse::JsonOnly);
    v("acquireType", acquireType);
    v("comboName", comboName);
    v("cardRank", cardRank);
    v("cardFamily", cardFamily);
    v.Raw("attributes", attributes, MemberUse::JsonOnly);
    v.Raw("assets", assets);
    v.Setter("abilityString", abilityString, [this](std::string text) { SetAbilityString(std::move(text)); });
    v.Setter("comboString", comboString, [this](std::string text) { SetComboString(std::move(text)); });
    v.Setter("tagString", tagString, [this](std::string text) { SetTagString(std::move(text)); });
    v.RawSetter("fuseReady", fuseReady, [this](std::string text) { SetFuseReady(std::move(text)); });
  }
  void AfterJson() { WriteDBDataFromAttributes(); }
};
