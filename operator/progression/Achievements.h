#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "engine/data/Random.h"
#include "operator/progression/TaskRule.h"

class Alerts;
class Customers;
class Deeds;
class Favourites;
class Packs;
class Store;
class Texts;

// What players may be proud of, all over the game, and the packs that its points bring: see
// achievements.json. Some count what the game reports, others what the operator sees itself: call `Look`
// wherever a player may have come further, and an alert tells them.
class Achievements {
 public:
  Achievements(Store& store, Customers& customers, const Deeds& deeds, Packs& packs, Alerts& alerts,
               Favourites& favourites, const Texts& texts, const std::filesystem::path& file);

  std::vector<const TaskRule*> Rules() const;
  Json List(const std::string& customer, const std::string& locale, int64_t now);  // by code
  // Returns what the game is to show.
  Json Report(const std::string& customer, const Json& events, const std::string& locale, int64_t now);
  // Tells of what the operator counts itself: what is reached, and each step of what the player follows.
  void Look(const std::string& customer, const std::string& locale, int64_t now);

  // The points, and what they bring. Levels go by their points.
  Json Levels(const std::string& customer);
  Json ClaimLevel(const std::string& customer, int64_t threshold, int64_t now);

  // Those that a player follows. The finished ones of them are the favourites on the profile.
  Json Starred(const std::string& customer);
  void Star(const std::string& customer, const std::string& code, bool starred, int64_t now);
  // "favoriteAchievements" and "recentAchievements" of a profile.
  Json ShownBy(const std::string& customer, const std::string& locale) const;
  // The same for one of the operator's own: what a player of that level has finished by then (epoch seconds),
  // the hardest last.
  Json ShownAt(int level, int64_t time, Random& random, const std::string& locale) const;

 private:
  struct Achievement : TaskRule {
    std::string category;
    int64_t points = 0;
    template <class V>
    void Members(V&& v) {
      TaskRule::Members(v);
      v("category", category);
      v("points", points);
    }
  };
  struct Level {
    int64_t threshold = 0;
    int pack = 0, xp = 0;
    template <class V>
    void Members(V&& v) {
      v("threshold", threshold);
      v("pack", pack);
      v("xp", xp);
    }
  };
  struct Content {
    std::vector<Achievement> achievements;
    std::vector<Level> levels;
    template <class V>
    void Members(V&& v) {
      v("achievements", achievements);
      v("levels", levels);
    }
  };
  struct Progress {
    int64_t made = 0, completed = 0;  // epoch seconds; 0: not yet
  };

  Store& store;
  Customers& customers;
  const Deeds& deeds;
  Packs& packs;
  Alerts& alerts;
  Favourites& favourites;
  const Texts& texts;
  const Content content;

  Progress ProgressOf(const std::string& customer, const Achievement& achievement) const;
  Json Describe(const Achievement& achievement, const Progress& progress, const std::string& locale) const;
  void Keep(const std::string& customer, const Achievement& achievement, int64_t progress, int64_t now);
  int64_t Measure(const std::string& customer, const std::string& what) const;
  int64_t PointsOf(const std::string& customer) const;
  bool IsClaimed(const std::string& customer, int64_t threshold) const;
  const Achievement& Find(const std::string& code) const;
};
