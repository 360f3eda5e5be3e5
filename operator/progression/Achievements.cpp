#include "operator/progression/Achievements.h"

#include <algorithm>

#include "engine/data/Files.h"
#include "operator/Alerts.h"
#include "operator/Customers.h"
#include "operator/Favourites.h"
#include "operator/Message.h"
#include "operator/Packs.h"
#include "operator/Store.h"
#include "operator/Texts.h"
#include "operator/progression/Deeds.h"

namespace {

constexpr size_t mostRecent = 3;  // on a profile

// What the operator counts itself.
constexpr std::pair<const char*, const char*> measures[] = {
    {"cards", "SELECT count(*) FROM ownedCard WHERE customer = ? AND count > 0"},
    {"packs", "SELECT count(*) FROM pack WHERE customer = ? AND rows IS NOT NULL"},
    {"friends", R"(SELECT count(*) FROM follow mine JOIN follow theirs
                   ON theirs.follower = mine.followed AND theirs.followed = mine.follower
                   WHERE mine.follower = ?)"},
};

}  // namespace

Achievements::Achievements(Store& store, Customers& customers, const Deeds& deeds, Packs& packs,
                           Alerts& alerts, Favourites& favourites, const Texts& texts,
                           const std::filesystem::path& file)
    : store(store),
      customers(customers),
      deeds(deeds),
      packs(packs),
      alerts(alerts),
      favourites(favourites),
      texts(texts),
      content(FromJson<Content>(ParseJson(ReadFile(file)))) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS achievement (
      customer INTEGER, code TEXT, progress INTEGER NOT NULL, completed INTEGER NOT NULL,
      PRIMARY KEY (customer, code)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS achievementLevel (
      customer INTEGER, threshold INTEGER, PRIMARY KEY (customer, threshold)) WITHOUT ROWID)");
}

std::vector<const TaskRule*> Achievements::Rules() const {
  std::vector<const TaskRule*> rules;
  for (const Achievement& achievement : content.achievements) rules.push_back(&achievement);
  return rules;
}

// --- Progress ---

Achievements::Progress Achievements::ProgressOf(const std::string& customer,
                                                const Achievement& achievement) const {
  Progress progress;
  store.Each(
      [&](SQLite::Statement& row) {
        progress = {row.getColumn(0), row.getColumn(1)};
      },
      "SELECT progress, completed FROM achievement WHERE customer = ? AND code = ?", customer,
      achievement.code);
  return progress;
}

void Achievements::Keep(const std::string& customer, const Achievement& achievement, int64_t progress,
                        int64_t now) {
  store.Run("INSERT OR REPLACE INTO achievement VALUES (?, ?, ?, ?)", customer, achievement.code, progress,
            progress == achievement.threshold ? now / 1000 : 0);
}

int64_t Achievements::Measure(const std::string& customer, const std::string& what) const {
  if (what == "level") return customers.LevelOf(customer);
  if (what == "wins") return deeds.MatchesOf(customer).won;
  const auto* measure = std::ranges::find(measures, what, &std::pair<const char*, const char*>::first);
  if (measure == std::end(measures)) throw DataError("nothing measures '" + what + "'");
  return store.Value<int64_t>(measure->second, customer).value_or(0);
}

Json Achievements::Report(const std::string& customer, const Json& events, const std::string& locale,
                          int64_t now) {
  Json updates = Json::array();
  for (const Achievement& achievement : content.achievements) {
    const int64_t more = achievement.Count(events);
    if (more == 0) continue;
    const Progress before = ProgressOf(customer, achievement);
    if (before.completed) continue;
    const int64_t progress = std::min(before.made + more, achievement.threshold);
    Keep(customer, achievement, progress, now);
    updates.push_back(achievement.Update(progress, "achievement", texts, locale));
  }
  return updates;
}

void Achievements::Look(const std::string& customer, const std::string& locale, int64_t now) {
  const std::vector<std::string> followed = favourites.Of(customer, "achievement");
  Json news = Json::array();
  for (const Achievement& achievement : content.achievements) {
    const Progress told = ProgressOf(customer, achievement);
    if (achievement.measure.empty() || told.completed) continue;
    const int64_t made = std::min(Measure(customer, achievement.measure), achievement.threshold);
    const bool isStep = made > told.made && std::ranges::count(followed, achievement.code) > 0;
    if (made < achievement.threshold && !isStep) continue;
    Keep(customer, achievement, made, now);
    news.push_back(achievement.Update(made, "achievement", texts, locale));
  }
  if (!news.empty()) alerts.Send(customer, {.type = Alerts::TaskProgress, .tasks = std::move(news)}, now);
}

Json Achievements::Describe(const Achievement& achievement, const Progress& progress,
                            const std::string& locale) const {
  Json record = achievement.Describe(progress.made, texts, locale);
  record["completed_at"] = progress.completed;
  record["category"] = texts.Find("LK_" + achievement.category, locale);
  return record;
}

Json Achievements::List(const std::string& customer, const std::string& locale, int64_t now) {
  Look(customer, locale, now);
  Json list = Json::object();
  for (const Achievement& achievement : content.achievements) {
    Progress progress = ProgressOf(customer, achievement);
    if (!achievement.measure.empty() && !progress.completed)
      progress.made = Measure(customer, achievement.measure);
    Json record = Describe(achievement, progress, locale);
    record["order_in_category"] = list.size();
    list[achievement.code] = std::move(record);
  }
  return list;
}

// --- Points ---

int64_t Achievements::PointsOf(const std::string& customer) const {
  int64_t points = 0;
  for (const Achievement& achievement : content.achievements)
    if (ProgressOf(customer, achievement).completed) points += achievement.points;
  return points;
}

bool Achievements::IsClaimed(const std::string& customer, int64_t threshold) const {
  return store.Has("SELECT 1 FROM achievementLevel WHERE customer = ? AND threshold = ?", customer,
                   threshold);
}

Json Achievements::Levels(const std::string& customer) {
  const int64_t points = PointsOf(customer);
  Json levels = Json::array();
  for (const Level& level : content.levels)
    levels.push_back({{"threshold", level.threshold},
                      {"is_unclaimed", level.threshold <= points && !IsClaimed(customer, level.threshold)},
                      {"assets", {{"img", packs.PictureOf(level.pack)}, {"name", packs.NameOf(level.pack)}}},
                      {"rewards", {{"currency", Json::object()}, {"xp", level.xp}}}});
  return {{"points", std::to_string(points)}, {"levels", std::move(levels)}};
}

Json Achievements::ClaimLevel(const std::string& customer, int64_t threshold, int64_t now) {
  const auto level = std::ranges::find(content.levels, threshold, &Level::threshold);
  if (level == content.levels.end() || threshold > PointsOf(customer) || IsClaimed(customer, threshold))
    throw Refusal(409, "Nothing to claim");
  store.Run("INSERT INTO achievementLevel VALUES (?, ?)", customer, threshold);
  return packs.Reward(customer, level->pack, "achievement", now, level->xp);
}

// --- Stars ---

const Achievements::Achievement& Achievements::Find(const std::string& code) const {
  const auto found = std::ranges::find(content.achievements, code, &Achievement::code);
  if (found == content.achievements.end()) throw Refusal(404, "No such achievement");
  return *found;
}

Json Achievements::Starred(const std::string& customer) {
  return ToJson(favourites.Of(customer, "achievement"));
}

void Achievements::Star(const std::string& customer, const std::string& code, bool starred, int64_t now) {
  const Achievement& achievement = Find(code);
  favourites.Set(customer, "achievement", code, starred);
  if (achievement.measure.empty() || ProgressOf(customer, achievement).completed) return;
  // Only what comes from now on is a step.
  Keep(customer, achievement, std::min(Measure(customer, achievement.measure), achievement.threshold - 1),
       now);
}

Json Achievements::ShownBy(const std::string& customer, const std::string& locale) const {
  std::vector<Json> chosen, recent;
  const auto add = [&](std::vector<Json>& list, const Achievement& achievement) {
    const Progress progress = ProgressOf(customer, achievement);
    if (progress.completed) list.push_back(Describe(achievement, progress, locale));
  };
  for (const std::string& code : favourites.Of(customer, "achievement"))
    if (chosen.size() < Favourites::places) add(chosen, Find(code));
  for (const Achievement& achievement : content.achievements) add(recent, achievement);
  std::ranges::stable_sort(
      recent, [](const Json& a, const Json& b) { return a["completed_at"] > b["completed_at"]; });
  if (recent.size() > mostRecent) recent.resize(mostRecent);
  return {{"favoriteAchievements", std::move(chosen)}, {"recentAchievements", std::move(recent)}};
}

Json Achievements::ShownAt(int level, int64_t time, Random& random, const std::string& locale) const {
  constexpr int64_t week = 7 * 24 * 3600;
  std::vector<const Achievement*> finished;
  for (const Achievement& achievement : content.achievements)
    if (achievement.points <= level) finished.push_back(&achievement);
  random.Shuffle(finished);
  std::ranges::stable_sort(finished, std::greater(), &Achievement::points);
  std::vector<Json> shown;
  for (const Achievement* achievement : finished) {
    time -= static_cast<int64_t>(random.Index(week));
    shown.push_back(Describe(*achievement, {achievement->threshold, time}, locale));
  }
  const std::vector<Json> recent(shown.begin(), shown.begin() + std::min(shown.size(), mostRecent));
  return {{"favoriteAchievements", random.Pick(shown, 1 + random.Index(Favourites::places))},
          {"recentAchievements", recent}};
}
