#pragma once
#include "cards/model/Ability.h"
#include "engine/data/Records.h"

// A collection or album that gets an arena of its own.
struct FeaturedCollectionData {
  std::string code;
  int64_t boost = 0;        // power for its cards; 0 on an album means the standard boost
  bool guaranteed = false;  // always among the match's arenas

  template <class V>
  void Members(V&& v) {
    v("code", code);
    v("boost", boost);
    v("guaranteed", guaranteed);
  }
};

// How one kind of match is played: leagues, events, friend battles and the running match all hold one.
struct LeagueRules {
  static constexpr int noCap = 9999;
  static constexpr int dearestCard = 9;    // in energy; every card can be paid for sooner or later
  static constexpr int shortestTurn = 5;   // in seconds; in less nobody places a card
  static constexpr int longestTurn = 600;  // where there is no limit, but somebody waits

  int64_t rating_channel_id = 0;
  int64_t rating_k_factor = 0;
  int startingEnergy = 7;
  int energyPerTurn = 7;
  int energyCap = -1;  // -1: none
  int minimumEnergy = 0;
  int maxPowerPerTurn = noCap;  // -1: none
  int numberOfTurns = 3;        // in a round
  int numberOfRounds = 5;
  int64_t collectionBoost = 20;
  std::optional<Json> ability;     // the rule abilities as they came, by number
  std::vector<Ability> abilities;  // built from them, in the order of the text
  std::string abilityPlaintextV2;
  std::string description;
  int64_t turnDuration = 30;  // seconds
  std::optional<Json> cap;
  std::vector<FeaturedCollectionData> featuredCollectionsV3;
  int64_t noobThreshold = 0;
  int64_t firstSearchTolerance = 0;
  int64_t secondSearchTolerance = 0;
  bool usingCustomRules = false;
  int64_t scoreWin = 0;
  int64_t scoreLoss = 0;

  void SetAbility(std::optional<Json> value);

  // Why no match can be played by these rules; empty when it can. Rules also come from the other player's
  // device.
  std::string WhyUnplayable() const;

  template <class V>
  void Members(V&& v) {
    v("rating_channel_id", rating_channel_id);
    v("rating_k_factor", rating_k_factor);
    v("startingEnergy", startingEnergy);
    v("energyPerTurn", energyPerTurn);
    v("energyCap", energyCap);
    v("minimumEnergy", minimumEnergy);
    v("maxPowerPerTurn", maxPowerPerTurn);
    v("turnsPerRound", numberOfTurns);
    v("numberOfRounds", numberOfRounds);
    v("collectionBoost", collectionBoost);
    v("abilities", abilities);
    v("abilityPlaintextV2", abilityPlaintextV2);
    v("description", description);
    v("turnDuration", turnDuration);
    v("cap", cap);
    v("featuredCollectionsV3", featuredCollectionsV3);
    v("noobThreshold", noobThreshold);
    v("firstSearchTolerance", firstSearchTolerance);
    v("secondSearchTolerance", secondSearchTolerance);
    v("usingCustomRules", usingCustomRules);
    v("score_win_max", scoreWin);
    v("score_lose_max", scoreLoss);
    v("ability", ability);
  }
  void AfterJson() { SetAbility(std::move(ability)); }
};

// What the screens show of a league or an event.
struct LeagueAttributes {
  OrderedMap<std::string, Json> assets;
  std::string title;
  OrderedMap<std::string, Json> rules;

  // The key of a picture; empty when there is none.
  std::string Asset(const std::string& name) const {
    const Json* key = assets.Find(name);
    return key && key->is_string() ? key->get<std::string>() : "";
  }

  template <class V>
  void Members(V&& v) {
    v("assets", assets);
    v("title", title);
    v("rules", rules);
  }
};
