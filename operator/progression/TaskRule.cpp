#include "operator/progression/TaskRule.h"

#include <algorithm>

#include "operator/Texts.h"

namespace {

constexpr int64_t mostAtOnce = 1000;  // nobody does more between two reports

bool Fits(const Json& value, const Json& wanted) {
  if (!wanted.is_object()) return value == wanted;
  if (!value.is_number()) return false;
  const Json *least = FindMember(wanted, "least"), *most = FindMember(wanted, "most");
  return (!least || value >= *least) && (!most || value <= *most);
}

// Whether the detail holds such a value at the end of the path; of a list, one element is enough.
bool Holds(const Json& detail, std::string_view path, const Json& wanted) {
  if (detail.is_array())
    return std::ranges::any_of(detail, [&](const Json& element) { return Holds(element, path, wanted); });
  if (path.empty()) return Fits(detail, wanted);
  const size_t dot = path.find('.');
  const Json* member = FindMember(detail, path.substr(0, dot));
  return member && Holds(*member, dot == path.npos ? "" : path.substr(dot + 1), wanted);
}

}  // namespace

int64_t TaskRule::Count(const Json& report) const {
  int64_t count = 0;
  for (const Json& event : report) {
    if (action.empty() || ValueOr(event, "action", "") != action) continue;
    const Json* details = FindMember(event, "actionData");
    if (!details) {
      if (where.empty() && sum.empty())
        count += std::clamp<int64_t>(ValueOr(event, "actionCount", int64_t{1}), 0, mostAtOnce);
      continue;
    }
    for (const Json& detail : *details) {
      const bool fits = std::ranges::all_of(where.items(), [&](const auto& condition) {
        return Holds(detail, condition.key(), condition.value());
      });
      if (fits)
        count += sum.empty() ? 1 : std::clamp<int64_t>(ValueOr(detail, sum, int64_t{0}), 0, mostAtOnce);
    }
  }
  return std::min(count, mostAtOnce);
}

Json TaskRule::Describe(int64_t progress, const Texts& texts, const std::string& locale) const {
  return {{"code", code},
          {"name", texts.Find("LK_" + name, locale)},
          {"description", texts.Find("LK_" + description, locale)},
          {"threshold", threshold},
          {"progress", progress},
          {"attributes", {{"assets", {{"img", picture}}}, {"page", page}}}};
}

Json TaskRule::Update(int64_t progress, const char* type, const Texts& texts,
                      const std::string& locale) const {
  Json update = Describe(progress, texts, locale);
  update["type"] = type;
  update["numNewCompletions"] = progress >= threshold ? 1 : 0;
  return update;
}

Json TriggersOf(const std::vector<const TaskRule*>& rules) {
  Json triggers = Json::array();
  for (const TaskRule* rule : rules) {
    if (rule->action.empty()) continue;
    auto trigger =
        std::ranges::find_if(triggers, [&](const Json& one) { return one.at("action") == rule->action; });
    if (trigger == triggers.end()) {
      triggers.push_back({{"action", rule->action}, {"conditionKeys", Json::array()}});
      trigger = triggers.end() - 1;
    }
    Json& keys = trigger->at("conditionKeys");
    const auto add = [&](const std::string& key) {
      if (!key.empty() && std::ranges::find(keys, Json(key)) == keys.end()) keys.push_back(key);
    };
    add(rule->sum);
    for (const auto& condition : rule->where.items()) add(condition.key());
  }
  return triggers;
}
