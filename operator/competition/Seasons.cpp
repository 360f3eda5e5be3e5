#include "operator/competition/Seasons.h"

#include "engine/data/Files.h"
#include "engine/data/Records.h"
#include "operator/Texts.h"

Seasons::Seasons(const std::filesystem::path& file, const Texts& texts, int64_t leagueLength)
    : texts(texts),
      leagueLength(leagueLength),
      content(ParseJson(ReadFile(file))),
      league(ReadTiers(content.at("league"))),
      event(ReadTiers(content.at("event"))) {}

std::vector<Seasons::Tier> Seasons::ReadTiers(const Json& competition) {
  std::vector<Tier> tiers;
  const Json& list = competition.at("tiers");
  for (const Json& tier : list)
    tiers.push_back({.number = static_cast<int>(list.size() - tiers.size()),
                     .score = tier.at("score"),
                     .pack = tier.at("pack"),
                     .name = tier.at("name"),
                     .assets = tier.at("assets")});
  for (size_t i = 1; i < tiers.size(); ++i) tiers[i - 1].last = tiers[i].score - 1;
  return tiers;
}

Season Seasons::At(Channel channel, int64_t now) const {
  // Two days of an event and one of rest, beside a league of seven.
  const bool isEvent = channel == Channel::Event;
  const int64_t length = isEvent ? leagueLength * 3 / 7 : leagueLength;
  const int64_t number = now / length, start = number * length;
  return {number, start, isEvent ? start + length * 2 / 3 : start + length, start + length};
}

std::optional<int64_t> Seasons::MomentIn(Channel channel, int64_t season, int64_t now) const {
  const Season present = At(channel, now);
  if (season < 0 || season > present.number) return {};
  if (season == present.number) return now;
  return At(channel, season * (present.next - present.start)).end - 1;
}

const std::vector<Seasons::Tier>& Seasons::Tiers(Channel channel) const {
  return channel == Channel::Event ? event : league;
}

const Seasons::Tier* Seasons::Reached(Channel channel, int64_t score) const {
  const Tier* reached = nullptr;
  for (const Tier& tier : Tiers(channel)) {
    if (tier.score <= score) reached = &tier;
  }
  return reached;
}

const Json& Seasons::Competition(Channel channel) const {
  return content.at(channel == Channel::Event ? "event" : "league");
}

const Json& Seasons::Theme(Channel channel, int64_t season) const {
  const Json& themes = Competition(channel).at("seasons");
  return themes.at(static_cast<size_t>(season) % themes.size());
}

namespace {
const Json standardRules = {{"rating_k_factor", 32},       {"startingEnergy", 7},
                            {"energyPerTurn", 7},          {"energyCap", -1},
                            {"minimumEnergy", 0},          {"maxPowerPerTurn", 9999},
                            {"turnsPerRound", 3},          {"numberOfRounds", 5},
                            {"collectionBoost", 20},       {"turnDuration", 30},
                            {"noobThreshold", 5},          {"firstSearchTolerance", 150},
                            {"secondSearchTolerance", 300}};
}  // namespace

Json Seasons::MatchRules(Channel channel, const std::string& gameType, int64_t started,
                         const std::string& locale) const {
  if (channel != Channel::Casual) return Rules(channel, At(channel, started).number, locale);
  Json rules = standardRules;
  if (const Json* own = FindMember(content.at("casual"), gameType)) rules.update(*own);
  return rules;
}

Json Seasons::Rules(Channel channel, int64_t season, const std::string& locale) const {
  Json rules = standardRules;
  for (const Json* own : {&Competition(channel).at("rules"), &Theme(channel, season).at("rules")}) {
    for (const auto& [name, value] : own->items()) rules[name] = value;
  }
  for (const char* text : {"description", "abilityPlaintextV2"})
    if (rules.contains(text)) rules[text] = texts.Find(rules[text], locale);
  return rules;
}

std::string Seasons::Album(int64_t season) const {
  return Theme(Channel::League, season).at("rules").at("featuredCollectionsV3").at(0).at("code");
}

std::string Seasons::Title(Channel channel, int64_t season, const std::string& locale) const {
  return texts.Find(Theme(channel, season).at("title"), locale);
}

Json Seasons::Attributes(Channel channel, int64_t season, const std::string& locale) const {
  const std::string title = Title(channel, season, locale);
  const Json& image = Theme(channel, season).at("image");
  return {{"assets", {{"bg", image}, {"bgReward", "background_league"}}},
          {"title", title},
          {"rules", {{"title", title}, {"rules", {{"title", title}}}}}};
}
