#include "matches/challenges/RulesCodes.h"

#include "engine/data/Random.h"
#include "matches/challenges/CustomRule.h"
#include "services/Services.h"

namespace {

constexpr std::string_view glyphs = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";

DataReference NodeOf(const char* node, const std::string& key) {
  return Services::Current().database.Reference(node).Child(key);
}

Routine Write(DataReference place, Json value, bool& written) {
  constexpr double longest = 10;
  const Answer<bool> answer;
  place.Set(std::move(value), answer);
  co_await Until([&] { return answer.Ready(); }, longest);
  written = answer.Ready() && answer.Value();
}

std::string NewCode() {
  Random random;
  std::string code;
  while (code.size() < RulesCodes::length) code += random.Pick(glyphs);
  return code;
}

}  // namespace

bool RulesCodes::IsCode(const std::string& text) {
  return text.size() == length && text.find_first_not_of(glyphs) == std::string::npos;
}

std::string RulesCodes::RulesString(const LeagueRules& rules) {
  std::string text;
  for (int kind = 0; kind < CustomRule::TurnTime; ++kind)
    text += fmt::format("{}{}", kind == 0 ? "" : "-",
                        CustomRule::Get(rules, static_cast<CustomRule::Kind>(kind)));
  for (const FeaturedCollectionData& featured : rules.featuredCollectionsV3)
    text += fmt::format("-{}_{}", featured.code, featured.boost);
  return text;
}

Routine RulesCodes::RulesOf(std::string code, std::optional<LeagueRules>& rules, bool& answered) {
  rules.reset();
  answered = true;
  if (!IsCode(code)) co_return;
  const DataSnapshot stored = co_await NodeOf("custom_rules", code).Read();
  answered = stored.error.empty();
  if (!stored.Exists()) co_return;
  try {
    rules = CustomRule::Sound(FromJson<LeagueRules>(stored.value));
  } catch (const DataError& error) {
    LogWarning("The rules of {} can't be read: {}", code, error.what());
  }
}

Routine RulesCodes::CodeOf(LeagueRules rules, std::string& code) {
  constexpr int attempts = 3;
  rules = CustomRule::Sound(rules);  // as they will be read
  code.clear();
  const DataReference key = NodeOf("custom_rules_keys", RulesString(rules));
  const DataSnapshot known = co_await key.Read();
  if (!known.error.empty()) co_return;
  if (known.value.is_string()) {
    // Anyone could have written it, so it counts only when it leads to these rules.
    const std::string stored = known.value.get<std::string>();
    std::optional<LeagueRules> found;
    bool answered = false;
    co_await RulesOf(stored, found, answered);
    if (!answered) co_return;
    if (found && RulesString(*found) == RulesString(rules)) {
      code = stored;
      co_return;
    }
  }
  bool written = false;
  for (int i = 0; i < attempts && !written; ++i) {  // a code that is taken is refused
    code = NewCode();
    co_await Write(NodeOf("custom_rules", code), ToJson(rules), written);
  }
  if (written) {
    key.Set(code);
  } else {
    code.clear();
  }
}
