#include "operator/database/AccessRules.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "operator/Limits.h"
#include "operator/database/DataTree.h"

namespace {

enum class Who {
  Nobody,    // the operator alone
  Anyone,    // even before sign-in
  SignedIn,  // every player
  Owner,     // the player whose uid or customer id stands for {uid} or {customer}
  // These look at the value, and are for writing only:
  Describer,  // Owner, for a short value: whoever looks at the player loads it
  Author,     // SignedIn, for a record whose "custId" is the writer's, before and after
  Sender,     // Author, as long as not too much waits there already
  Creator,    // SignedIn, where nothing is yet
  Remover,    // Owner, to remove the value
  Counter,    // Anyone, one step up or down
};

constexpr size_t longestDescription = 1 << 10;
constexpr size_t longestMessage = 4 << 10;  // from one player to others, whose phones load it at once

struct Rule {
  const char* path;
  Who read;
  Who write;
};

constexpr Rule rules[] = {
    // What the operator publishes.
    {"public", Who::Anyone, Who::Nobody},
    {"dc", Who::SignedIn, Who::Nobody},
    {"level", Who::SignedIn, Who::Nobody},
    {"avatar", Who::SignedIn, Who::Nobody},
    {"deck_images", Who::SignedIn, Who::Nobody},
    {"pack_model", Who::SignedIn, Who::Nobody},
    {"multiplayer_config", Who::SignedIn, Who::Nobody},
    {"help_cards_v2", Who::SignedIn, Who::Nobody},
    {"tutorial_decks", Who::SignedIn, Who::Nobody},
    {"starter_packs", Who::SignedIn, Who::Nobody},

    // What belongs to one player. Level, rank and experience are the operator's to give.
    {"cust_profiles/{customer}", Who::SignedIn, Who::Nobody},
    {"cust_profiles/{customer}/avatar", Who::SignedIn, Who::Describer},
    {"cust_profiles/{customer}/background", Who::SignedIn, Who::Describer},
    {"cust_profiles/{customer}/onlineV2", Who::SignedIn, Who::Describer},
    {"cust_profiles/{customer}/activeGame", Who::SignedIn, Who::Describer},
    {"cust_profiles/{customer}/botDifficulty", Who::SignedIn, Who::Describer},
    {"cust_profiles/{customer}/friendVersion", Who::SignedIn, Who::Describer},
    {"cust_profiles/{customer}/photonVersion", Who::SignedIn, Who::Describer},
    {"cust_profiles/{customer}/enter_referral_code_enabled_status", Who::SignedIn, Who::Describer},
    {"cust_profiles/{customer}/enter_referral_code_timestamp", Who::SignedIn, Who::Describer},
    {"status_user/{uid}", Who::Owner, Who::Nobody},
    {"prefs/{uid}", Who::Owner, Who::Owner},
    {"favourites/{customer}", Who::Owner, Who::Owner},
    {"deckV2/{customer}", Who::Owner, Who::Owner},
    {"savedCollections/{customer}", Who::Owner, Who::Owner},
    {"scratch/{customer}", Who::Owner, Who::Owner},
    {"marketing/{customer}", Who::Owner, Who::Owner},
    {"pack/{customer}", Who::Owner, Who::Nobody},
    {"alert/{customer}", Who::Owner, Who::Remover},
    {"alert/{customer}/{alert}", Who::Owner, Who::Remover},
    {"alert/{customer}/{alert}/read", Who::Owner, Who::Owner},
    {"following/{customer}", Who::Owner, Who::Nobody},
    {"possessions/{customer}", Who::Owner, Who::Nobody},
    // A device's record is needed before sign-in. It belongs to the player who plays there.
    {"device/{device}", Who::Anyone, Who::Author},

    // What players send one another.
    // A challenge's key is also that of the two players' room, so nobody else learns it.
    {"friend_challenges/{customer}", Who::Owner, Who::Owner},
    {"friend_challenges/{customer}/{challenge}", Who::SignedIn, Who::Sender},
    {"basecamp/general", Who::SignedIn, Who::Nobody},
    {"basecamp/general/{post}", Who::SignedIn, Who::Author},
    {"custom_rules/{code}", Who::SignedIn, Who::Creator},
    {"custom_rules_keys/{rules}", Who::SignedIn, Who::Creator},
    {"reported_usernames/{name}", Who::SignedIn, Who::Counter},

    // Diagnostics are written, never read back.
    {"localisation_errors/{version}/{language}/{key}", Who::Nobody, Who::Counter},
    {"photon_errors/{version}/{cause}", Who::Nobody, Who::Counter},
    {"error_logs/ads/admob/{kind}/tally/{version}/{platform}/{code}", Who::Nobody, Who::Counter},
    {"error_logs/ads/admob/{kind}/detail/{customer}", Who::Nobody, Who::Owner},
    {"gameLog/transcript/{game}/timestamp", Who::Nobody, Who::SignedIn},
    {"gameLog/transcript/{game}/{customer}", Who::Nobody, Who::Owner},
    {"gameLog/error/{version}/{game}/{customer}", Who::Nobody, Who::Owner},
    {"gameLog/disconnect/{version}/{game}/{customer}", Who::Nobody, Who::Owner},
};

struct Pattern {
  std::vector<std::string> keys;
  Who read;
  Who write;
};

const std::vector<Pattern>& Patterns() {
  static const std::vector<Pattern> patterns = [] {
    std::vector<Pattern> all;
    for (const Rule& rule : rules) {
      Pattern pattern{{}, rule.read, rule.write};
      std::string_view rest = rule.path;
      while (!rest.empty()) {
        const size_t end = std::min(rest.find('/'), rest.size());
        pattern.keys.emplace_back(rest.substr(0, end));
        rest.remove_prefix(std::min(end + 1, rest.size()));
      }
      all.push_back(std::move(pattern));
    }
    return all;
  }();
  return patterns;
}

struct Match {
  bool fits = false;
  bool isOwner = false;
};

Match Fit(const Pattern& pattern, const DataPath& path, const Visitor& visitor) {
  if (pattern.keys.size() > path.Size()) return {};
  Match match{true};
  for (size_t i = 0; i < pattern.keys.size(); ++i) {
    const std::string& key = pattern.keys[i];
    if (key == "{uid}") {
      match.isOwner = !visitor.uid.empty() && path[i] == visitor.uid;
    } else if (key == "{customer}") {
      match.isOwner = !visitor.customerId.empty() && path[i] == visitor.customerId;
    } else if (key.front() != '{' && key != path[i]) {
      return {};
    }
  }
  return match;
}

bool IsBy(const Visitor& visitor, const Json& record) {
  const Json* author = FindMember(record, "custId");
  if (!author || visitor.customerId.empty()) return false;
  return (author->is_string() ? author->get<std::string>() : JsonText(*author)) == visitor.customerId;
}

bool IsStep(const Json& before, const Json& after) {
  const auto count = [](const Json& value) -> std::optional<int64_t> {
    if (value.is_null()) return 0;
    return value.is_number_integer() ? std::optional(value.get<int64_t>()) : std::nullopt;
  };
  const auto from = count(before), to = count(after);
  return from && to && *to >= 0 && std::abs(*to - *from) <= 1;
}

bool Allows(Who who, const Match& match, const Visitor& visitor) {
  switch (who) {
    case Who::Anyone:
      return true;
    case Who::SignedIn:
      return !visitor.uid.empty();
    case Who::Owner:
      return match.isOwner;
    default:
      return false;
  }
}

bool Allows(Who who, const Match& match, const Visitor& visitor, const Json& before, const Json& after) {
  switch (who) {
    case Who::Describer:
      return match.isOwner && JsonText(after).size() <= longestDescription;
    case Who::Author:
    case Who::Sender:
      return (before.is_null() || IsBy(visitor, before)) &&
             (after.is_null() || (IsBy(visitor, after) && JsonText(after).size() <= longestMessage));
    case Who::Creator:
      return !visitor.uid.empty() && (before.is_null() || before == after);
    case Who::Remover:
      return match.isOwner && after.is_null();
    case Who::Counter:
      return IsStep(before, after);
    default:
      return false;
  }
}

bool LooksAtValue(Who who) { return who >= Who::Describer; }

}  // namespace

bool MayRead(const Visitor& visitor, const DataPath& path) {
  for (const Pattern& pattern : Patterns()) {
    const Match match = Fit(pattern, path, visitor);
    if (match.fits && Allows(pattern.read, match, visitor)) return true;
  }
  return false;
}

bool MayWrite(const Visitor& visitor, const std::vector<DataPath>& paths, DataTree& tree,
              const std::function<void()>& change) {
  struct Candidate {
    Who who;
    Match match;
    DataPath record;
  };
  // Places within one record share its two readings.
  using Records = std::map<std::string, Json>;
  Records before, after;
  const auto read = [&](Records& records, const DataPath& record) -> const Json& {
    const auto [place, isNew] = records.try_emplace(record.StoreKey());
    if (isNew) place->second = tree.Read(record);
    return place->second;
  };

  std::vector<std::vector<Candidate>> undecided;  // for each place, the rules that must see the value
  for (const DataPath& path : paths) {
    std::vector<Candidate> candidates;
    bool allowed = false;
    for (const Pattern& pattern : Patterns()) {
      const Match match = Fit(pattern, path, visitor);
      if (!match.fits) continue;
      allowed = allowed || Allows(pattern.write, match, visitor);
      if (LooksAtValue(pattern.write))
        candidates.push_back({pattern.write, match, path.First(pattern.keys.size())});
    }
    if (allowed) continue;
    if (candidates.empty()) return false;
    for (const Candidate& candidate : candidates) read(before, candidate.record);
    undecided.push_back(std::move(candidates));
  }
  change();
  const auto isFull = [&](const Candidate& candidate) {
    if (candidate.who != Who::Sender || read(after, candidate.record).is_null()) return false;
    const Json& waiting = read(after, candidate.record.First(candidate.record.Size() - 1));
    return waiting.size() > limits::mostWaiting || std::ranges::count_if(waiting, [&](const Json& one) {
                                                     return IsBy(visitor, one);
                                                   }) > limits::mostFromOne;
  };
  return std::ranges::all_of(undecided, [&](const std::vector<Candidate>& candidates) {
    return std::ranges::any_of(candidates, [&](const Candidate& candidate) {
      return Allows(candidate.who, candidate.match, visitor, read(before, candidate.record),
                    read(after, candidate.record)) &&
             !isFull(candidate);
    });
  });
}

std::vector<DataPath> PlacesOf(const Visitor& player) {
  std::vector<DataPath> places;
  for (const Pattern& pattern : Patterns()) {
    const std::string& whose = pattern.keys.back();
    const std::string& key = whose == "{uid}" ? player.uid : player.customerId;
    if (pattern.keys.size() == 2 && (whose == "{uid}" || whose == "{customer}") && !key.empty())
      places.push_back(DataPath(pattern.keys.front()).Child(key));
  }
  return places;
}
