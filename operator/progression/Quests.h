#pragma once
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "operator/progression/TaskRule.h"

class Customers;
class Seasons;
class Store;
class Texts;

// What players are asked to try, for a reward: six first steps, then three quests a day and three a week, and
// those of the season all along. Of these one is new each day, one is done soon, and three take whoever plays
// a few matches a day most of the season, whatever cards they have. They stand in quests.json. Days begin at
// midnight UTC, weeks on Monday.
//
//   Json updates = quests.Report(customer, events, "de_DE", now);   // what the game is to show
//   Json rewards = quests.Claim(customer, "DQ_SEA", now);           // {"xp": 40, "currency": {"0": 150}}
class Quests {
 public:
  Quests(Store& store, Customers& customers, const Seasons& seasons, const Texts& texts,
         const std::filesystem::path& file);

  // Whether a player has a "friend" to play against, or "trading". Nobody gets a quest that they can't do.
  std::function<bool(const std::string& customer, const std::string& need)> has;

  std::vector<const TaskRule*> Rules() const;
  // By section, with what is open and what waits to be claimed.
  Json List(const std::string& customer, const std::string& locale, int64_t now);
  Json Report(const std::string& customer, const Json& events, const std::string& locale, int64_t now);
  Json Claim(const std::string& customer, const std::string& code, int64_t now);
  // Exchanges an open quest, so many times a day or week.
  Json Refresh(const std::string& customer, const std::string& code, const std::string& locale, int64_t now);

 private:
  struct Quest : TaskRule {
    std::string season;  // the album that a season is about; of quests that belong to one
    std::string needs;   // what not everybody has: see `has`
    Json rewards;        // in place of the section's
    template <class V>
    void Members(V&& v) {
      TaskRule::Members(v);
      v("season", season);
      v("needs", needs);
      v("rewards", rewards);
    }
  };
  struct Section {
    std::string name;
    int type = 0;      // as the game numbers them
    size_t count = 0;  // of the quests that a player has at a time
    int refreshes = 0;
    Json rewards;
    std::vector<Quest> quests;
    template <class V>
    void Members(V&& v) {
      v("name", name);
      v("type", type);
      v("count", count);
      v("refreshes", refreshes);
      v("rewards", rewards);
      v("quests", quests);
    }
  };
  // Which day, week or season it is for a section, and when that ends.
  struct Period {
    int64_t number = 0, end = 0;  // epoch milliseconds; 0: never
  };
  struct Held {
    const Section* section = nullptr;
    const Quest* quest = nullptr;
    int64_t period = 0, progress = 0;
    bool isFinished = false, isClaimed = false;
  };

  Store& store;
  Customers& customers;
  const Seasons& seasons;
  const Texts& texts;
  const std::vector<Section> sections;

  Period PeriodOf(const Section& section, int64_t now) const;
  std::vector<Held> HeldBy(const std::string& customer) const;
  Held Find(const std::string& customer, const std::string& code) const;
  // Gives the quests of a new day, week or season.
  std::vector<Held> Renew(const std::string& customer, int64_t now);
  bool Deal(const std::string& customer, const Section& section, const std::vector<Held>& held, int64_t now);
  std::vector<const Quest*> Choices(const std::string& customer, const Section& section,
                                    const std::vector<Held>& held, int64_t now) const;
  void Give(const std::string& customer, const Quest& quest, int64_t period);
  int RefreshesLeft(const std::string& customer, const Section& section, int64_t period) const;
  Json Describe(const Held& held, const std::string& locale) const;
  static const Json& RewardsOf(const Held& held);
};
