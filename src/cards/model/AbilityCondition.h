#pragma once
#include "cards/model/AbilityEnums.h"

// One condition of an ability. The many types that authors write are stored as the few that the rules
// measure: "losing by 3" becomes "round score difference of at most -3".
struct AbilityCondition {
  enum class ConditionTargetType : int {
    NONE = 0,
    CARD_MODEL = 1,
    ALBUM = 2,
    COLLECTION = 3,
    TAG = 4,
    RARITY = 5,
    ABILITY_TYPE = 6,
    ABILITY_TRIGGER = 7,
    UNDEFINED_COLLECTION = 99,  // an album or a collection: the catalogue knows which
  };

  static constexpr int valueNotSent = -919191;
  static constexpr int operatorNotSent = -1;

  AbilityConditionType type = AbilityConditionType::NO_CONDITION;
  int value = 0;
  std::string target;
  ConditionOperator conditionOperator = ConditionOperator::EQUALS;
  ConditionTargetType targetType = ConditionTargetType::NONE;

  AbilityCondition() = default;
  AbilityCondition(int type, int value, std::string_view targetText, int conditionOperator);

  bool IsConditionPositionDependent() const;
  // Cannot be judged while the cards of this turn may still change or are hidden.
  bool IsUnknownUntilReveal() const;
  bool Compare(int measured, int limit) const;

  template <class V>
  void Members(V&& v) {
    v("type", type);
    v("value", value);
    v("target", target);
    v("conditionOperator", conditionOperator);
    v("targetType", targetType);
  }

 private:
  void ReadTarget(std::string_view text, ConditionTargetType unprefixed);
};
