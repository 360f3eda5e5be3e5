#include "operator/catalogue/AbilityText.h"

#include <fmt/format.h>

#include <algorithm>
#include <vector>

#include "engine/data/Records.h"

namespace {

using Names = std::span<const std::string_view>;

// A name's place is its number.
constexpr std::string_view rarities[] = {"COMMON",      "RARE",   "EPIC",  "LEGENDARY", "FUSION",
                                         "ULTRAFUSION", "MYTHIC", "WORLD", "FABLED"};
constexpr std::string_view triggers[] = {"ON_PLAY", "ON_RECYCLE", "ON_DRAW", "START_OF_GAME",
                                         "START_OF_TURN"};
constexpr std::string_view effects[] = {"POWER", "ENERGY", "POWER_TURN",   "ENERGY_TURN",  "ENERGY_DRAIN",
                                        "LOCK",  "BURN",   "POWER_SHIELD", "ENERGY_SHIELD"};
constexpr std::string_view durations[] = {"",
                                          "THIS_TURN",
                                          "NEXT_TURN",
                                          "UNTIL_AFFECTED_RECYCLED",
                                          "UNTIL_ROUND_END",
                                          "UNTIL_GAME_END",
                                          "NUMBER_OF_TURNS",
                                          "UNTIL_RESPONSIBLE_RECYCLED"};
constexpr std::string_view operators[] = {
    "", "EQUALS", "GREATER_THAN", "LESS_THAN", "GREATER_THAN_OR_EQUAL_TO", "LESS_THAN_OR_EQUAL_TO"};
constexpr std::string_view targets[] = {"PLAYER",
                                        "OPPONENT",
                                        "BOTH",
                                        "THIS_CARD",
                                        "PLAYER_HAND",
                                        "OPPONENT_HAND",
                                        "BOTH_HANDS",
                                        "RANDOM_CARD_IN_EITHER_HAND",
                                        "RANDOM_PLAYER_CARD_IN_HAND",
                                        "RANDOM_OPPONENT_CARD_IN_HAND",
                                        "PLAYER_ALL_CARDS",
                                        "OPPONENT_ALL_CARDS",
                                        "ADJACENT_CARDS",
                                        "OPPOSITE_CARD",
                                        "PLAYER_PLAYED",
                                        "OPPONENT_PLAYED",
                                        "BOTH_PLAYED",
                                        "BOTH_ALL_CARDS",
                                        "PLAYER_DECK",
                                        "OPPONENT_DECK",
                                        "BOTH_DECKS",
                                        "PLAYER_IN_PLAY",
                                        "OPPONENT_IN_PLAY",
                                        "BOTH_IN_PLAY"};
constexpr int lastPlayerTarget = 2;
constexpr std::string_view targetConditions[] = {"",
                                                 "MAXIMUM_POWER",
                                                 "MINIMUM_POWER",
                                                 "MAXIMUM_ENERGY",
                                                 "MINIMUM_ENERGY",
                                                 "CARD_SLOT",
                                                 "EXACT_POWER",
                                                 "EXACT_ENERGY",
                                                 "TIMES_PLAYED",
                                                 "MIN_TIMES_PLAYED",
                                                 "MAX_TIMES_PLAYED",
                                                 "BURNING",
                                                 "LOCKED"};
constexpr std::string_view rarityTypes[] = {"MINIMUM_RARITY", "MAXIMUM_RARITY", "SPECIFIC_RARITY"};
constexpr std::string_view acquireTypes[] = {"normal", "limited", "crafted", "level", "referral"};

// What a condition's target is when it has no prefix.
enum class Implied { Nothing, Card, Album, Group, Tag };
struct ConditionName {
  std::string_view name;
  Implied implied = Implied::Nothing;
};
constexpr ConditionName conditions[] = {
    {""},
    {"ROUND_SCORE_DIFFERENCE"},
    {"DRAWING_ROUND"},
    {"LOSING_ROUND"},
    {"COMBO"},
    {"TURN_SCORE_DIFFERENCE"},
    {"TURN_LOSS"},
    {"CURRENT_ROUND_TURN"},
    {"ARENA_BOOST"},
    {"UNIQUE_ALBUMS_IN_DECK"},
    {"RAINBOW_DECK"},
    {"NUM_CARDS_IN_MY_DECK", Implied::Group},
    {"MAX_CARDS_IN_MY_DECK", Implied::Group},
    {"CARD_MODEL_IN_MY_DECK", Implied::Card},
    {"NUM_CARDS_IN_OPPONENT_DECK", Implied::Card},
    {"NUM_CARDS_IN_EITHER_DECK", Implied::Card},
    {"CURRENT_ROUND"},
    {"ON_ROUND_NUMBER"},
    {"AFTER_ROUND_NUMBER"},
    {"ROUNDS_WON"},
    {"ROUNDS_LOST"},
    {"ALBUM_PLAYED_BEFORE", Implied::Album},
    {"COLLECTION_PLAYED_BEFORE", Implied::Group},
    {"MY_CARDS_PLAYED_BEFORE", Implied::Card},
    {"PLAYED_IN_SLOT"},
    {"PLAYED_NEXT_TO", Implied::Card},
    {"PLAYED_OPPOSITE", Implied::Card},
    {"WINNING_BY"},
    {"LOSING_BY"},
    {"PLAYED_OPPOSITE_COLLECTION", Implied::Group},
    {"BEFORE_ROUND_TURN"},
    {"AFTER_ROUND_TURN"},
    {"ON_LAST_ROUND_TURN"},
    {"WINNING_BY_LESS_THAN"},
    {"LOSING_BY_LESS_THAN"},
    {"NUMBER_OF_CARDS_PLAYED_THIS_TURN"},
    {"NUMBER_OF_OPPONENT_CARDS_PLAYED_THIS_TURN"},
    {"TAG_COUNT_MINIMUM", Implied::Tag},
    {"TAG_COUNT_MAXIMUM", Implied::Tag},
    {"TAG_PLAYED_BEFORE", Implied::Tag},
    {"MAX_CARDS_IN_OPPONENT_DECK", Implied::Card},
    {"MAX_CARDS_IN_EITHER_DECK", Implied::Card},
    {"OPPONENT_CARDS_PLAYED_BEFORE"},
    {"EITHER_PLAYER_CARDS_PLAYED_BEFORE"},
    {"CURRENT_GAME_TURN"},
    {"AFTER_GAME_TURN"},
    {"UNIQUE_COLLECTIONS_IN_DECK"},
    {"UNIQUE_COLLECTIONS_IN_OPP_DECK"},
    {"SCORE_THIS_TURN"},
    {"OPP_SCORE_THIS_TURN"},
    {"COMBINED_SCORE_THIS_TURN"},
    {"WINNING_BY_ROUNDS"},
    {"COMBOS_PLAYED"},
    {"SCORE_THIS_ROUND"},
    {"OPP_SCORE_THIS_ROUND"},
    {"COMBINED_SCORE_THIS_ROUND"},
    {"MIN_CARDS_FROM_EVERY_ALBUM"},
    {"TURNS_WON"},
    {"TURNS_LOST"},
};

std::vector<std::string> Split(const std::string& list) {
  std::vector<std::string> values(1);
  for (const char c : list) {
    if (c == ',') {
      values.emplace_back();
    } else {
      values.back() += c;
    }
  }
  return values;
}

class Translation {
 public:
  Translation(const Json& effect, const AbilityReferences& references,
              const std::function<void(const std::string&)>& report)
      : source(effect), references(references), report(report) {}

  Json Run() {
    for (const auto& [key, value] : source.items()) Translate(key, value);
    CheckConditions();
    CheckAmount();
    CheckTarget();
    CheckDuration();
    return std::move(result);
  }

 private:
  const Json& source;
  const AbilityReferences& references;
  const std::function<void(const std::string&)>& report;
  Json result = Json::object();

  int Number(std::string_view key, int fallback = 0) const { return ValueOr(result, key, fallback); }
  bool Has(std::string_view key) const { return source.contains(std::string(key)); }

  void Translate(const std::string& key, const Json& value) {
    constexpr std::pair<std::string_view, Names> named[] = {{"trigger", triggers},
                                                            {"effect", effects},
                                                            {"duration", durations},
                                                            {"target", targets},
                                                            {"modTarget", targets}};
    constexpr std::string_view amounts[] = {"value", "abilityValueRandomMin", "abilityValueRandomMax",
                                            "durationValue"};
    constexpr std::string_view flags[] = {
        "abilityValueRandomSame", "randomReveal", "randomTargetSame", "combo", "hidden", "excludeSelf",
        "modExcludeSelf"};
    for (const auto& [name, names] : named)
      if (key == name) return SetNamed(key, value, names);
    if (NumberOf(amounts, key)) return SetNumber(key, value);
    if (NumberOf(flags, key)) return SetFlag(key, value);
    if (key.starts_with("condition")) return TranslateCondition(key, value);
    for (const std::string_view prefix : {"modTarget", "target"})
      if (key.starts_with(prefix)) return TranslateTarget(key, key.substr(prefix.size()), value);
    report("unknown member of an effect: " + key);
  }

  void TranslateTarget(const std::string& key, const std::string& part, const Json& value) {
    const auto isIn = [](Names names) {
      return [names](const std::string& name) { return !name.empty() && NumberOf(names, name).has_value(); };
    };
    if (part == "Condition") return SetNamed(key, value, targetConditions);
    if (part == "RarityType") return SetNamed(key, value, rarityTypes);
    if (part == "RarityTier") return SetNamed(key, value, rarities);
    if (part == "Value" || part == "Count") return SetNumber(key, value);
    if (part == "Random") return SetFlag(key, value);
    if (part == "Album") return SetList(key, value, references.isAlbum);
    if (part == "Collection") return SetList(key, value, references.isCollection);
    if (part == "Card") return SetList(key, value, references.isCard);
    if (part == "Tag") return SetList(key, value, references.isTag);
    if (part == "CardType") return SetList(key, value, isIn(acquireTypes));
    if (part == "AbilityType") return SetList(key, value, isIn(effects));
    if (part == "AbilityTrigger") return SetList(key, value, isIn(triggers));
    report("unknown member of an effect: " + key);
  }

  void TranslateCondition(const std::string& key, const Json& value) {
    const size_t digits = key.find_first_of("123456789");
    const std::string part = key.substr(0, digits);
    if (digits == key.npos) return report("a condition's member needs a number: " + key);
    if (part == "conditionValue") return SetNumber(key, value);
    if (part == "conditionOperator") return SetNamed(key, value, operators);
    if (part == "conditionTarget") return CheckConditionTarget(key, key.substr(digits), value);
    if (part != "condition") return report("unknown member of an effect: " + key);
    const auto found = std::ranges::find(conditions, TextOf(value), &ConditionName::name);
    if (found == std::end(conditions) || found == std::begin(conditions))
      return report(fmt::format("no such {}: {}", key, JsonText(value)));
    result[key] = found - std::begin(conditions);
  }

  // "TAG_Fish", or a plain code where the condition says what it is a code of.
  void CheckConditionTarget(const std::string& key, const std::string& number, const Json& value) {
    const std::string text = TextOf(value);
    const size_t prefixEnd = text.find('_');
    const auto is = [&](const std::function<bool(const std::string&)>& known, const std::string& code) {
      if (!known(code)) report(fmt::format("{} names nothing that exists: {}", key, text));
    };
    result[key] = text;
    if (prefixEnd == text.npos) {
      const std::string condition = ValueOr(source, "condition" + number, "");
      const auto found = std::ranges::find(conditions, condition, &ConditionName::name);
      switch (found == std::end(conditions) ? Implied::Nothing : found->implied) {
        case Implied::Nothing:
          return report(fmt::format("{} needs a prefix such as CM_ or TAG_: {}", key, text));
        case Implied::Card:
          return is(references.isCard, text);
        case Implied::Album:
          return is(references.isAlbum, text);
        case Implied::Tag:
          return is(references.isTag, text);
        case Implied::Group:
          return is([&](auto& code) { return references.isAlbum(code) || references.isCollection(code); },
                    text);
      }
    }
    const std::string prefix = text.substr(0, prefixEnd), code = text.substr(prefixEnd + 1);
    if (code.find('_') != code.npos)
      return report(fmt::format("{} can't hold a second \"_\": {}", key, text));
    if (prefix == "CM") return is(references.isCard, code);
    if (prefix == "ALB") return is(references.isAlbum, code);
    if (prefix == "COLL") return is(references.isCollection, code);
    if (prefix == "TAG") return is(references.isTag, code);
    if (prefix == "RAR") return is([](auto& name) { return NumberOf(rarities, name).has_value(); }, code);
    if (prefix == "ABTYPE") return is([](auto& name) { return NumberOf(effects, name).has_value(); }, code);
    report(fmt::format("{} has an unknown prefix: {}", key, text));
  }

  static std::string TextOf(const Json& value) { return value.is_string() ? value.get<std::string>() : ""; }

  void SetNumber(const std::string& key, const Json& value) {
    if (!value.is_number_integer()) return report(fmt::format("{} must be a whole number", key));
    result[key] = value;
  }
  void SetFlag(const std::string& key, const Json& value) {
    if (value != 0 && value != 1) return report(fmt::format("{} must be 0 or 1", key));
    result[key] = value;
  }
  void SetNamed(const std::string& key, const Json& value, Names names) {
    const std::string name = TextOf(value);
    const auto number = NumberOf(names, name);
    if (name.empty() || !number) return report(fmt::format("no such {}: {}", key, JsonText(value)));
    result[key] = *number;
  }
  void SetList(const std::string& key, const Json& value,
               const std::function<bool(const std::string&)>& known) {
    for (std::string name : Split(TextOf(value))) {
      if (name.starts_with('!')) name.erase(0, 1);
      if (!known(name)) report(fmt::format("{} names nothing that exists: \"{}\"", key, name));
    }
    result[key] = TextOf(value);
  }

  void CheckConditions() {
    for (const auto& [key, value] : source.items()) {
      const size_t digits = key.find_first_of("123456789");
      if (!key.starts_with("condition") || digits == key.npos) continue;
      for (int n = std::atoi(key.c_str() + digits); n > 0; --n)
        if (!Has(fmt::format("condition{}", n)))
          return report(fmt::format("{} without a condition{}", key, n));
    }
  }

  void CheckAmount() {
    const bool random = Has("abilityValueRandomMin") || Has("abilityValueRandomMax");
    if (random && (!Has("abilityValueRandomMin") || !Has("abilityValueRandomMax") ||
                   Number("abilityValueRandomMin") > Number("abilityValueRandomMax")))
      report("a random amount needs a least and a greatest value");
    const bool needsAmount = Number("effect") <= 4 || Effect() == "BURN";
    if (needsAmount && !random && Number("value") == 0) report("an effect of 0 does nothing");
  }

  std::string_view Effect() const { return effects[Number("effect")]; }

  void CheckTarget() {
    const bool onPlayer = Number("target") <= lastPlayerTarget;
    const std::string_view effect = Effect(), trigger = triggers[Number("trigger")];
    const auto isOne = [&](std::initializer_list<std::string_view> list) {
      return std::ranges::find(list, effect) != list.end();
    };
    if (trigger == "START_OF_GAME") report("START_OF_GAME is for the rules of an event, not for a card");
    if (onPlayer && isOne({"LOCK", "BURN", "POWER_SHIELD", "ENERGY_SHIELD"}))
      report(fmt::format("{} needs cards as its target", effect));
    if (onPlayer && effect == "POWER") report("power for a player is POWER_TURN");
    if (!onPlayer && isOne({"POWER_TURN", "ENERGY_TURN"})) report(fmt::format("{} needs a player", effect));
    // The player may take a placed card back, and would keep the energy.
    if (onPlayer && isOne({"ENERGY", "ENERGY_DRAIN"}) && trigger != "ON_RECYCLE")
      report(fmt::format("{} for a player needs the trigger ON_RECYCLE", effect));
    for (const auto& [key, value] : source.items())
      if ((key.starts_with("modTarget") || key == "modExcludeSelf") && !Has("modTarget"))
        return report(key + " without a modTarget");
  }

  void CheckDuration() {
    const bool counted = durations[Number("duration")] == "NUMBER_OF_TURNS";
    if (counted && Number("durationValue") <= 0) report("NUMBER_OF_TURNS needs a durationValue");
    if (!counted && Has("durationValue")) report("a durationValue needs the duration NUMBER_OF_TURNS");
  }
};

}  // namespace

std::optional<int> NumberOf(std::span<const std::string_view> names, std::string_view name) {
  const auto found = std::ranges::find(names, name);
  if (found == names.end()) return std::nullopt;
  return static_cast<int>(found - names.begin());
}

std::optional<int> NumberOfRarity(std::string_view name) { return NumberOf(rarities, name); }

Json TranslateAbility(const Json& effect, const AbilityReferences& references,
                      const std::function<void(const std::string&)>& report) {
  if (!effect.is_object()) {
    report("an effect must be an object");
    return Json::object();
  }
  return Translation(effect, references, report).Run();
}
