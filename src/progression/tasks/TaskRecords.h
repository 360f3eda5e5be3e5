#pragma once
#include <algorithm>
#include <array>

#include "engine/data/Records.h"

// Quests as the backend tells them, with the five parts that a player's quests come in.

// The first steps of a new player that the game itself has to do with, by their codes.
namespace FirstSteps {
inline constexpr const char *claimDaily = "BG_002", *spinWheel = "BG_003", *saveDeck = "BG_004",
                            *chooseNickname = "BG_005", *finishAll = "BG_006";
}

enum class TaskType { DAILY, WEEKLY, BEGINNER, SPECIAL, ACHIEVEMENT, SEASONAL_DAILY, SEASONAL_WEEKLY };

// What quests and achievements have in common.
struct TaskRecord {
  std::string code, name, description;
  int64_t progress = 0, threshold = 0;
  std::string img;   // its picture's file key
  std::string page;  // where it is done: "League", "Casual", "Home", "Profile", "Shop", "Friend" or nowhere

  bool IsCompleted() const { return progress >= threshold; }
  float Part() const {  // 0 to 1
    return IsCompleted() ? 1
                         : static_cast<float>(std::max<int64_t>(0, progress)) / static_cast<float>(threshold);
  }

  template <class V>
  void Members(V&& v) {
    v("code", code);
    v("name", name);
    v("description", description);
    v("progress", progress);
    v("threshold", threshold);
    v.Setter("attributes", [this](const Json& attributes) {
      page = ValueOr(attributes, "page", "");
      const Json* assets = FindMember(attributes, "assets");
      img = assets ? ValueOr(*assets, "img", "") : "";
    });
  }
};

struct TaskRewards {
  OrderedMap<std::string, int64_t> currency;  // amounts by currency id
  int64_t xp = 0;
  template <class V>
  void Members(V&& v) {
    v("currency", currency);
    v("xp", xp);
  }
};

struct TQQuestDetail : TaskRecord {
  TaskType type = TaskType::DAILY;
  std::string difficulty;
  TaskRewards rewards;

  template <class V>
  void Members(V&& v) {
    TaskRecord::Members(v);
    v("type", type);
    v("difficulty", difficulty);
    v("rewards", rewards);
  }
};

// One part of the quests. Those that are finished have left it for `TQTask::unclaimedQuests`.
struct QuestSection {
  TaskType type;
  const char* name;    // in the backend's answer
  const char* marker;  // in the codes of its quests

  int64_t expiration = 0;          // epoch seconds; 0: they stay until they are done
  int64_t refreshesRemaining = 0;  // so many quests may still be exchanged
  std::vector<TQQuestDetail> quests;
};

// All of a player's quests.
//
//   for (const QuestSection& section : tasks.quests->sections) ...
//   tasks.quests->Section(TaskType::DAILY).refreshesRemaining
struct TQTask {
  // In the order in which they are shown, and codes looked up: "SDQ_01" holds "DQ", too.
  std::array<QuestSection, 6> sections = {{
      {TaskType::BEGINNER, "beginner", "BG"},
      {TaskType::SEASONAL_DAILY, "seasonal_daily", "SDQ"},
      {TaskType::SEASONAL_WEEKLY, "seasonal_weekly", "SWQ"},
      {TaskType::DAILY, "daily", "DQ"},
      {TaskType::WEEKLY, "weekly", "WQ"},
      {TaskType::SPECIAL, "special", "SQ"},
  }};
  std::vector<TQQuestDetail> unclaimedQuests;  // finished, of all sections

  QuestSection& Section(TaskType type) { return *std::ranges::find(sections, type, &QuestSection::type); }
  const QuestSection& Section(TaskType type) const { return const_cast<TQTask*>(this)->Section(type); }
  // Of a quest that is open; null when there is none.
  TQQuestDetail* Find(const std::string& code);

  template <class V>
  void Members(V&& v) {
    for (QuestSection& section : sections)
      v.Setter(section.name, [this, &section](const Json& sent) { Read(section, sent); });
  }

 private:
  void Read(QuestSection& section, const Json& sent);
};

// What the backend wants to hear of what players do.
struct TQTriggerDetail {
  std::string action;
  std::vector<std::string> conditionKeys;  // the details of it that matter
  template <class V>
  void Members(V&& v) {
    v("action", action);
    v("conditionKeys", conditionKeys);
  }
};

struct TQTriggers {
  int64_t expiration = 0;
  std::vector<TQTriggerDetail> triggers;

  const TQTriggerDetail* Find(const std::string& action) const;
  // Adds what isn't known yet.
  void Merge(const TQTriggerDetail& trigger);

  template <class V>
  void Members(V&& v) {
    v("expiration", expiration);
    v("triggers", triggers);
  }
};

// A quest in exchange for another one.
struct RefreshTaskDetail {
  int64_t refreshesRemaining = 0;  // in its section
  TQQuestDetail replacementTask;
  TQTriggerDetail trigger;  // what is to be reported for it

  template <class V>
  void Members(V&& v) {
    v("refreshesRemaining", refreshesRemaining);
    v.Setter("replacementTask", [this](const Json& sent) { Read(sent); });
  }

 private:
  void Read(Json sent);
};
