#pragma once
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Json.h"

class Texts;

// What a result counts for.
enum class Channel : int { League = 0, Casual = 1, Event = 2 };

// One running competition, or the pause after it.
struct Season {
  int64_t number = 0;
  int64_t start = 0, end = 0, next = 0;  // epoch milliseconds; until `next` nothing follows
  bool IsRunning(int64_t now) const { return now < end; }
  double Progress(int64_t now) const {
    return now >= end ? 1 : static_cast<double>(now - start) / static_cast<double>(end - start);
  }
};

// The calendar of leagues and events, and what each of them is like: see seasons.json. Leagues follow one
// another; between events there is a pause.
class Seasons {
 public:
  struct Tier {
    int number = 0;               // 1 is the top
    int64_t score = 0, last = 0;  // where it begins and ends; the top one never does
    int pack = 0;
    std::string name;  // a localisation key
    Json assets;
  };

  Seasons(const std::filesystem::path& file, const Texts& texts, int64_t leagueLength);

  Season At(Channel channel, int64_t now) const;
  // A moment that shows how things stood, or stand, in a season; nothing for one that hasn't come.
  std::optional<int64_t> MomentIn(Channel channel, int64_t season, int64_t now) const;
  const std::vector<Tier>& Tiers(Channel channel) const;  // lowest first
  // The highest that a score reaches; null below the lowest.
  const Tier* Reached(Channel channel, int64_t score) const;
  // The match's rules, as the game's records read them.
  Json Rules(Channel channel, int64_t season, const std::string& locale) const;
  // Of a match between two players that began at a moment, by the kind of its room: "CASUALLOW".
  Json MatchRules(Channel channel, const std::string& gameType, int64_t started,
                  const std::string& locale) const;
  // The one that a league's season is about.
  std::string Album(int64_t season) const;
  std::string Title(Channel channel, int64_t season, const std::string& locale) const;
  Json Attributes(Channel channel, int64_t season, const std::string& locale) const;

 private:
  const Texts& texts;
  const int64_t leagueLength;
  const Json content;
  const std::vector<Tier> league, event;

  static std::vector<Tier> ReadTiers(const Json& competition);
  const Json& Competition(Channel channel) const;
  const Json& Theme(Channel channel, int64_t season) const;
};
