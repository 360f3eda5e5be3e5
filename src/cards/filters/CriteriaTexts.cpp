#include "cards/filters/CriteriaTexts.h"

namespace {

constexpr const char* rarities[] = {"Common", "Rare",         "Epic",  "Legendary",
                                    "Fusion", "Ultra Fusion", "Mythic"};
constexpr const char* cardTypes[] = {"Standard", "Limited",      "Fusion ingredient",
                                     "Crafted",  "Level reward", "Referral reward"};
constexpr const char* craftingCardTypes[] = {"Standard", "Fusion ingredient"};
constexpr const char* abilities[] = {"With an ability", "Without ability", "Changes power",
                                     "Changes energy",  "Locks",           "Burns",
                                     "Power per turn",  "Energy per turn"};
constexpr const char* triggers[] = {"Start of turn", "When drawn", "When played", "When returned"};
constexpr const char* targets[] = {"You",          "Your cards",      "Opponent", "Opponent's cards",
                                   "Both players", "Everyone's cards"};
constexpr const char* durations[] = {"One turn",
                                     "Several turns",
                                     "Until the round ends",
                                     "Until the game ends",
                                     "Until this card returns",
                                     "Until the target returns"};

}  // namespace

std::span<const char* const> OptionsOf(Criteria kind) {
  switch (kind) {
    case Criteria::RARITY:
      return rarities;
    case Criteria::CARDTYPE:
      return cardTypes;
    case Criteria::CARDTYPECRAFTING:
      return craftingCardTypes;
    case Criteria::ABILITY:
      return abilities;
    case Criteria::ABILITY_TRIGGER:
      return triggers;
    case Criteria::ABILITY_TARGET:
      return targets;
    case Criteria::ABILITY_DURATION:
      return durations;
    default:
      return {};
  }
}

CriteriaLook LookOf(Criteria kind) {
  switch (kind) {
    case Criteria::FAVOURITES:
      return {"Favourites", "Filtering/favouritesIcon"};
    case Criteria::NO_FAVOURITES:
      return {"NO FAVOURITES", "Filtering/favouritesIcon"};
    case Criteria::CATEGORY:
    case Criteria::ALBUM_AND_COLLECTIONS:
      return {"ALBUM", "Filtering/categoryIcon"};
    case Criteria::COLLECTION:
      return {"COLLECTION", "Filtering/categoryIcon"};
    case Criteria::DUPLICATES:
      return {"Duplicates", "Filtering/duplicatesIcon"};
    case Criteria::NO_DUPLICATES:
      return {"NO DUPLICATES", "Filtering/duplicatesIcon"};
    case Criteria::RARITY:
      return {"Rarity", "Filtering/rarityIcon"};
    case Criteria::CARDTYPE:
    case Criteria::CARDTYPECRAFTING:
      return {"Card Type", "Filtering/minAttackIcon"};
    case Criteria::POWER:
      return {"Power", "Filtering/attackIcon"};
    case Criteria::ENERGY:
      return {"Energy", "Filtering/energyIcon"};
    case Criteria::ABILITY:
      return {"Abilities", "Filtering/keywordIcon"};
    case Criteria::ABILITY_TRIGGER:
      return {"Ability Trigger", "Filtering/keywordIcon"};
    case Criteria::ABILITY_TARGET:
      return {"Ability Target", "Filtering/keywordIcon"};
    case Criteria::ABILITY_DURATION:
      return {"Ability Duration", "Filtering/keywordIcon"};
    case Criteria::OWNED:
      return {"Owned", "Icons/Collection"};
    case Criteria::UNOWNED:
      return {"Not owned", "Icons/Collection"};
    case Criteria::PROTECTED:
      return {"Protected", "Icons/Shield"};
    case Criteria::UNPROTECTED:
      return {"NOT PROTECTED", "Icons/Shield"};
    default:
      return {"Filter", "Icons/Filter"};
  }
}

SortLook LookOf(CardManager::SortCondition sort) {
  using Sort = CardManager::SortCondition;
  switch (sort) {
    case Sort::NAME:
      return {"Name", "SORT: NAME"};
    case Sort::RECEIVED:
      return {"Received", "SORT: DATE RECEIVED"};
    case Sort::RARITY:
    case Sort::CARDLEVEL:
      return {"Rarity", "SORT: RARITY"};
    case Sort::COST:
      return {"Energy", "SORT: ENERGY"};
    case Sort::POWER:
      return {"Power", "SORT: POWER"};
    case Sort::NUMBEROWNED:
      return {"Number owned", "SORT: NUMBER OWNED"};
    case Sort::FUSION_READINESS:
      return {"Fusion readiness", "SORT: FUSION READY"};
    case Sort::LAST_MODIFIED:
      return {"Last changed", "SORT: LAST MODIFIED"};
    default:
      return {"Sort", "Sort"};
  }
}
