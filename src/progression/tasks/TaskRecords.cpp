#include "progression/tasks/TaskRecords.h"

namespace {

struct SentSection {
  int64_t expiration = 0, refreshesRemaining = 0;
  std::vector<TQQuestDetail> active, unclaimed;
  template <class V>
  void Members(V&& v) {
    v("expiration", expiration);
    v("refreshesRemaining", refreshesRemaining);
    v("active", active);
    v("unclaimed", unclaimed);
  }
};

}  // namespace

void TQTask::Read(QuestSection& section, const Json& json) {
  auto sent = FromJson<SentSection>(json);
  section.expiration = sent.expiration;
  section.refreshesRemaining = sent.refreshesRemaining;
  section.quests = std::move(sent.active);
  for (TQQuestDetail& quest : section.quests) quest.type = section.type;
  std::ranges::stable_partition(
      section.quests, [](const TQQuestDetail& quest) { return quest.code != FirstSteps::finishAll; });
  std::ranges::move(sent.unclaimed, std::back_inserter(unclaimedQuests));
}

TQQuestDetail* TQTask::Find(const std::string& code) {
  for (QuestSection& section : sections) {
    if (code.find(section.marker) == code.npos) continue;
    const auto quest = std::ranges::find(section.quests, code, &TQQuestDetail::code);
    return quest == section.quests.end() ? nullptr : &*quest;
  }
  return nullptr;
}

const TQTriggerDetail* TQTriggers::Find(const std::string& action) const {
  const auto trigger = std::ranges::find(triggers, action, &TQTriggerDetail::action);
  return trigger == triggers.end() ? nullptr : &*trigger;
}

void TQTriggers::Merge(const TQTriggerDetail& trigger) {
  if (trigger.action.empty() || trigger.conditionKeys.empty()) return;
  const auto known = std::ranges::find(triggers, trigger.action, &TQTriggerDetail::action);
  if (known == triggers.end()) return triggers.push_back(trigger);
  for (const std::string& key : trigger.conditionKeys)
    if (std::ranges::find(known->conditionKeys, key) == known->conditionKeys.end())
      known->conditionKeys.push_back(key);
}

void RefreshTaskDetail::Read(Json sent) {
  const std::string section = ValueOr(sent, "type", "");
  sent.erase("type");  // a text here, a number elsewhere
  Populate(replacementTask, sent);
  constexpr std::pair<const char*, TaskType> types[] = {
      {"daily", TaskType::DAILY}, {"weekly", TaskType::WEEKLY}, {"special", TaskType::SPECIAL}};
  for (const auto& [part, type] : types) {
    if (section.find(part) == section.npos) continue;
    replacementTask.type = type;
    break;
  }
  const Json* event = FindMember(sent, "trigger_event");
  if (!event) return;
  trigger.action = ValueOr(*event, "action", "");
  if (const Json* conditions = FindMember(*event, "conditions"))
    for (const Json& condition : *conditions)
      if (const std::string key = ValueOr(condition, "key", ""); !key.empty())
        trigger.conditionKeys.push_back(key);
}
