#include "operator/progression/SeasonPass.h"

#include "engine/data/Files.h"
#include "operator/Customers.h"
#include "operator/Message.h"
#include "operator/Packs.h"
#include "operator/Store.h"
#include "operator/competition/Seasons.h"

namespace {

std::string CodeOf(int64_t season) { return "SEASON" + std::to_string(season); }

}  // namespace

SeasonPass::SeasonPass(Store& store, Customers& customers, Packs& packs, const Seasons& seasons,
                       const std::filesystem::path& file)
    : store(store),
      customers(customers),
      packs(packs),
      seasons(seasons),
      steps(FromJson<std::vector<Step>>(ParseJson(ReadFile(file)))) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS seasonPass (season INTEGER NOT NULL);
    CREATE TABLE IF NOT EXISTS seasonReward (
      customer INTEGER, code TEXT, PRIMARY KEY (customer, code)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS seasonPast (
      customer INTEGER, season INTEGER, points INTEGER NOT NULL, PRIMARY KEY (customer, season))
      WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS seasonPremium (
      customer INTEGER, season INTEGER, PRIMARY KEY (customer, season)) WITHOUT ROWID)");
}

std::vector<SeasonPass::Reward> SeasonPass::Rewards(int64_t season) const {
  const int albumPack = packs.ModelFor(seasons.Album(season));
  std::vector<Reward> rewards;
  for (const Step& step : steps)
    for (const bool isPremium : {false, true}) {
      const int pack = isPremium ? step.premium : step.free;
      rewards.push_back({fmt::format("{}-{}-{}", CodeOf(season), step.points, isPremium ? "PREMIUM" : "FREE"),
                         step.points, isPremium, pack ? pack : albumPack});
    }
  return rewards;
}

bool SeasonPass::IsPremium(const std::string& customer, int64_t season) const {
  return store.Has("SELECT 1 FROM seasonPremium WHERE customer = ? AND season = ?", customer, season);
}

void SeasonPass::GivePremium(const std::string& customer, int64_t now) {
  store.Run("INSERT OR IGNORE INTO seasonPremium VALUES (?, ?)", customer, Collecting(now));
}

bool SeasonPass::HasPremium(const std::string& customer, int64_t now) const {
  return IsPremium(customer, Collecting(now));
}

int64_t SeasonPass::TimeLeft(int64_t now) const {
  const Season season = seasons.At(Channel::League, now);
  return season.end - (season.end - season.start) / 7 - now;
}

int64_t SeasonPass::Collecting(int64_t now) const {
  return seasons.At(Channel::League, now).number + (TimeLeft(now) <= 0);
}

SeasonPass::State SeasonPass::StateOf(const std::string& customer, const Reward& reward) const {
  if (store.Has("SELECT 1 FROM seasonReward WHERE customer = ? AND code = ?", customer, reward.code))
    return Claimed;
  return customers.Balance(customer, Customers::seasonPoints) >= reward.points ? Open : NotReached;
}

bool SeasonPass::TakeClaim(const std::string& customer, const Reward& reward) {
  return store.Run("INSERT OR IGNORE INTO seasonReward VALUES (?, ?)", customer, reward.code) > 0;
}

// --- The end of a season ---

// One that ended because the clock was wrong comes back with it.
void SeasonPass::Turn(int64_t now) {
  const int64_t season = Collecting(now);
  const auto last = store.Value<int64_t>("SELECT season FROM seasonPass");
  if (last == season) return;
  std::vector<std::string> players;
  if (last)
    store.Each([&](SQLite::Statement& row) { players.push_back(row.getColumn(0)); },
               "SELECT customer FROM balance WHERE currency = ? AND amount > 0", Customers::seasonPoints);
  const std::vector<Reward> rewards = players.empty() ? std::vector<Reward>() : Rewards(*last);
  for (const std::string& player : players) Finish(player, *last, rewards, now);
  if (last && *last + 1 == season) {
    store.Run("DELETE FROM seasonReward WHERE code NOT LIKE ? || '-%'", CodeOf(*last));
    store.Run("DELETE FROM seasonPast WHERE season <> ?", *last);
  }
  std::vector<std::pair<std::string, int64_t>> past;
  store.Each([&](SQLite::Statement& row) { past.emplace_back(row.getColumn(0), row.getColumn(1)); },
             "SELECT customer, points FROM seasonPast WHERE season = ?", season);
  for (const auto& [player, points] : past) customers.Pay(player, Customers::seasonPoints, points);
  store.Run("DELETE FROM seasonPass");
  store.Run("INSERT INTO seasonPass VALUES (?)", season);
}

// Of all players at once, while everybody waits.
void SeasonPass::Finish(const std::string& customer, int64_t season, const std::vector<Reward>& rewards,
                        int64_t now) {
  const bool isPremium = IsPremium(customer, season);
  const int64_t points = customers.Balance(customer, Customers::seasonPoints);
  for (const Reward& reward : rewards)
    if (reward.points <= points && (isPremium || !reward.isPremium) && TakeClaim(customer, reward))
      packs.Grant(customer, reward.pack, now);
  store.Run("INSERT OR REPLACE INTO seasonPast VALUES (?, ?, ?)", customer, season, points);
  customers.Charge(customer, Customers::seasonPoints, points);
}

// --- What the game asks ---

Json SeasonPass::Status(const std::string& customer, const std::string& locale, int64_t now) const {
  const Season season = seasons.At(Channel::League, now);
  const int64_t end = now + TimeLeft(now), has = customers.Balance(customer, Customers::seasonPoints);
  const int64_t shown = Collecting(now);  // once it is closed, there is the next one to look forward to
  const bool isActive = shown == season.number, isPremium = IsPremium(customer, shown);
  int64_t previous = 0, next = 0;
  for (const Step& step : steps) {
    if (step.points <= has) previous = step.points;
    if (step.points > has && next == 0) next = step.points;
  }
  Json rewards = Json::array();
  for (const Reward& reward : isActive ? Rewards(shown) : std::vector<Reward>())
    rewards.push_back(
        {{"code", reward.code},
         {"threshold_bp", reward.points},
         {"is_premium", int{reward.isPremium}},
         {"is_claimed", StateOf(customer, reward)},
         {"attributes",
          {{"name", packs.NameOf(reward.pack)}, {"assets", {{"bgClaim", packs.PictureOf(reward.pack)}}}}}});
  const std::string album = seasons.Album(shown);
  return {{"code", CodeOf(season.number)},
          {"start_date", season.start},
          {"end_date", end},
          {"status", isActive ? "active" : "closed"},
          {"next_start_date", season.next},
          {"next_code", CodeOf(season.number + 1)},
          {"attributes",
           {{"name", seasons.Title(Channel::League, shown, locale)},
            {"assets",
             {{"battle_pass_bg", "background_" + album},
              {"season_header_img", seasons.Attributes(Channel::League, shown, locale).at("assets").at("bg")},
              {"bp_reward_img", packs.PictureOf(packs.ModelFor(album))}}}}},
          {"bp", has},
          {"bp_max_threshold", steps.back().points},
          {"bp_tier_requirement", next ? next - previous : 0},
          {"bp_tier_progress", has - previous},
          {"bp_tier_previous", previous},
          {"bp_tier_next", next},
          {"is_premium_player", int{isPremium}},
          {"rewards", std::move(rewards)}};
}

Json SeasonPass::Claim(const std::string& customer, const std::string& code, int64_t now) {
  const int64_t season = Collecting(now);
  for (const Reward& reward : Rewards(season)) {
    if (reward.code != code) continue;
    if (StateOf(customer, reward) != Open || (reward.isPremium && !IsPremium(customer, season)))
      throw Refusal(409, "Nothing to claim");
    TakeClaim(customer, reward);
    return packs.Reward(customer, reward.pack, "season", now);
  }
  throw Refusal(404, "No such reward");
}
