#include "operator/progression/Quests.h"

#include <algorithm>

#include "engine/data/Files.h"
#include "engine/data/Random.h"
#include "operator/Customers.h"
#include "operator/Message.h"
#include "operator/Store.h"
#include "operator/competition/Seasons.h"

namespace {
constexpr int64_t day = 24 * 3600'000;
}

Quests::Quests(Store& store, Customers& customers, const Seasons& seasons, const Texts& texts,
               const std::filesystem::path& file)
    : store(store),
      customers(customers),
      seasons(seasons),
      texts(texts),
      sections(FromJson<std::vector<Section>>(ParseJson(ReadFile(file)))) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS quest (
      customer INTEGER, code TEXT, period INTEGER NOT NULL, progress INTEGER NOT NULL DEFAULT 0,
      finished INTEGER NOT NULL DEFAULT 0, claimed INTEGER NOT NULL DEFAULT 0,
      PRIMARY KEY (customer, code)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS questRefresh (
      customer INTEGER, section TEXT, period INTEGER NOT NULL, used INTEGER NOT NULL,
      PRIMARY KEY (customer, section)) WITHOUT ROWID)");
}

std::vector<const TaskRule*> Quests::Rules() const {
  std::vector<const TaskRule*> rules;
  for (const Section& section : sections)
    for (const Quest& quest : section.quests) rules.push_back(&quest);
  return rules;
}

Quests::Period Quests::PeriodOf(const Section& section, int64_t now) const {
  constexpr int64_t sinceMonday = 3 * day;  // when the epoch began
  if (section.name.ends_with("daily")) return {now / day, (now / day + 1) * day};
  if (section.name == "weekly") {
    const int64_t week = (now + sinceMonday) / (7 * day);
    return {week, (week + 1) * 7 * day - sinceMonday};
  }
  if (section.name != "special" && section.name != "seasonal_weekly") return {};
  const Season season = seasons.At(Channel::League, now);
  return {season.number, season.end};
}

// --- What a player has ---

// One that the content no longer has is left out.
std::vector<Quests::Held> Quests::HeldBy(const std::string& customer) const {
  std::vector<Held> held;
  store.Each(
      [&](SQLite::Statement& row) {
        const std::string code = row.getColumn(0);
        for (const Section& section : sections) {
          const auto quest = std::ranges::find(section.quests, code, &Quest::code);
          if (quest == section.quests.end()) continue;
          held.push_back({&section, &*quest, row.getColumn(1), row.getColumn(2),
                          row.getColumn(3).getInt() != 0, row.getColumn(4).getInt() != 0});
        }
      },
      "SELECT code, period, progress, finished, claimed FROM quest WHERE customer = ? ORDER BY code",
      customer);
  return held;
}

Quests::Held Quests::Find(const std::string& customer, const std::string& code) const {
  for (const Held& held : HeldBy(customer))
    if (held.quest->code == code) return held;
  throw Refusal(404, "No such quest");
}

std::vector<Quests::Held> Quests::Renew(const std::string& customer, int64_t now) {
  std::vector<Held> held = HeldBy(customer);
  for (const Section& section : sections) {
    if (Deal(customer, section, held, now)) held = HeldBy(customer);
    // First things first.
    const bool isBeginner = std::ranges::any_of(
        held, [&](const Held& one) { return one.section->name == "beginner" && !one.isFinished; });
    if (isBeginner) break;
  }
  return held;
}

// What was finished may be claimed for ever. The rest goes with its time, and comes back with it when the
// clock was wrong.
bool Quests::Deal(const std::string& customer, const Section& section, const std::vector<Held>& held,
                  int64_t now) {
  const int64_t period = PeriodOf(section, now).number;
  const bool isUpToDate = std::ranges::any_of(
      held, [&](const Held& one) { return one.section == &section && one.period == period; });
  if (isUpToDate) return false;
  std::vector<const Quest*> choices = Choices(customer, section, held, now);
  if (choices.size() > section.count) Chance().Shuffle(choices);
  choices.resize(std::min(choices.size(), section.count));
  for (const Quest* quest : choices) Give(customer, *quest, period);
  return !choices.empty();
}

// None that the player has. Those of last time come again only when there are no others: whoever was away for
// some weeks may come back to a season of the same album.
std::vector<const Quests::Quest*> Quests::Choices(const std::string& customer, const Section& section,
                                                  const std::vector<Held>& held, int64_t now) const {
  const std::string season = seasons.Album(seasons.At(Channel::League, now).number);
  const int64_t present = PeriodOf(section, now).number;
  int64_t last = -1;  // before this one
  for (const Held& one : held)
    if (one.section == &section && one.period < present) last = std::max(last, one.period);
  std::vector<const Quest*> choices, again;
  for (const Quest& quest : section.quests) {
    if ((!quest.season.empty() && quest.season != season) ||
        (!quest.needs.empty() && !has(customer, quest.needs)))
      continue;
    const auto one = std::ranges::find(held, &quest, &Held::quest);
    const bool isHeld = one != held.end();
    if (isHeld && (one->period == present || (one->isFinished && !one->isClaimed))) continue;
    (isHeld && one->period >= last ? again : choices).push_back(&quest);
  }
  return choices.empty() ? again : choices;
}

void Quests::Give(const std::string& customer, const Quest& quest, int64_t period) {
  store.Run("INSERT OR REPLACE INTO quest (customer, code, period) VALUES (?, ?, ?)", customer, quest.code,
            period);
}

int Quests::RefreshesLeft(const std::string& customer, const Section& section, int64_t period) const {
  return section.refreshes -
         store
             .Value<int>("SELECT used FROM questRefresh WHERE customer = ? AND section = ? AND period = ?",
                         customer, section.name, period)
             .value_or(0);
}

// --- What the game asks ---

const Json& Quests::RewardsOf(const Held& held) {
  return held.quest->rewards.is_null() ? held.section->rewards : held.quest->rewards;
}

Json Quests::Describe(const Held& held, const std::string& locale) const {
  Json quest = held.quest->Describe(held.progress, texts, locale);
  quest["type"] = held.section->type;
  quest["rewards"] = RewardsOf(held);
  return quest;
}

Json Quests::List(const std::string& customer, const std::string& locale, int64_t now) {
  const std::vector<Held> all = Renew(customer, now);
  Json list = Json::object();
  for (const Section& section : sections) {
    const Period period = PeriodOf(section, now);
    Json active = Json::array(), unclaimed = Json::array();
    for (const Held& held : all) {
      if (held.section != &section || held.isClaimed) continue;
      if (held.isFinished) {
        unclaimed.push_back(Describe(held, locale));
      } else if (held.period == period.number) {
        active.push_back(Describe(held, locale));
      }
    }
    list[section.name] = {{"expiration", period.end / 1000},
                          {"refreshesRemaining", RefreshesLeft(customer, section, period.number)},
                          {"active", std::move(active)},
                          {"unclaimed", std::move(unclaimed)}};
  }
  return list;
}

Json Quests::Report(const std::string& customer, const Json& events, const std::string& locale, int64_t now) {
  Json updates = Json::array();
  const std::vector<Held> all = Renew(customer, now);
  for (const Held& held : all) {
    if (held.isFinished || held.period != PeriodOf(*held.section, now).number) continue;
    int64_t most = held.quest->threshold;
    if (held.quest->action == "completeQuest")
      most = std::ranges::count_if(all, [&](const Held& one) {
        return one.section == held.section && one.period == held.period && one.isFinished;
      });
    const int64_t progress = std::min(held.progress + held.quest->Count(events), most);
    if (progress <= held.progress) continue;
    store.Run("UPDATE quest SET progress = ?, finished = ? WHERE customer = ? AND code = ?", progress,
              progress == held.quest->threshold, customer, held.quest->code);
    updates.push_back(held.quest->Update(progress, held.section->name.c_str(), texts, locale));
  }
  return updates;
}

Json Quests::Claim(const std::string& customer, const std::string& code, int64_t now) {
  const Held held = Find(customer, code);
  if (!held.isFinished || held.isClaimed) throw Refusal(409, "Nothing to claim");
  store.Run("UPDATE quest SET claimed = 1 WHERE customer = ? AND code = ?", customer, code);
  const Json& rewards = RewardsOf(held);
  for (const auto& [currency, amount] : rewards.at("currency").items())
    customers.Pay(customer, currency, amount);
  customers.GainXp(customer, rewards.at("xp"), now);
  return rewards;
}

Json Quests::Refresh(const std::string& customer, const std::string& code, const std::string& locale,
                     int64_t now) {
  const std::vector<Held> all = Renew(customer, now);
  const Held old = Find(customer, code);
  const int64_t period = PeriodOf(*old.section, now).number;
  const int left = RefreshesLeft(customer, *old.section, period);
  const std::vector<const Quest*> choices = Choices(customer, *old.section, all, now);
  if (old.isFinished || old.period != period || left <= 0 || choices.empty())
    throw Refusal(409, "This quest can't be exchanged");
  const Quest& chosen = *Chance().Pick(choices);
  store.Run("DELETE FROM quest WHERE customer = ? AND code = ?", customer, code);
  Give(customer, chosen, period);
  store.Run("INSERT OR REPLACE INTO questRefresh VALUES (?, ?, ?, ?)", customer, old.section->name, period,
            old.section->refreshes - left + 1);
  Json replacement = Describe({old.section, &chosen, period}, locale);
  replacement["type"] = old.section->name;
  return {{"refreshesRemaining", left - 1}, {"replacementTask", std::move(replacement)}};
}
