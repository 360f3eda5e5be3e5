#pragma once
#include "battle/engine/records/GameStaticData.h"
#include "battle/engine/rules/MatchState.h"
#include "engine/data/Random.h"

// Chooses the arenas of a match. A selection is listed in the reverse of the order of play, also where it is
// sent to the other device.
class RoundLozengeShuffler {
 public:
  using Selection = std::vector<RoundLozenge>;
  using RoundOrderList = std::vector<OrderedMap<std::string, int64_t>>;

  static constexpr int64_t ALBUM_BOOST = 10;

  RoundLozengeShuffler(const MatchState& match, const LeagueRules& rules, GameStaticData::GameType gameType)
      : match(match), rules(rules), gameType(gameType) {}

  void SetAutomatedArenas(std::vector<std::string> albumKeys) { automatedArenaOrder = std::move(albumKeys); }

  Selection SetupArenaLozengesForGame(Random& random) const;
  // What the host sends: each arena's key with its boost.
  static RoundOrderList RoundOrder(const Selection& selection);
  // What the guest makes of it. Elements that name no arena are missing.
  Selection SetRoundsAsGuest(const RoundOrderList& order) const;

 private:
  std::optional<RoundLozenge> LozengeFor(const std::string& arenaKey, int64_t boost) const;
  RoundLozenge StandardLozenge(const std::string& albumKey) const;
  void AddFeaturedArenas(Selection& selection, Random& random) const;
  // As many of the arenas as there is room for.
  void AddAtRandom(Selection& selection, Selection from, Random& random) const;
  void AddOtherAlbums(Selection& selection, Random* random) const;
  bool IsFull(const Selection& selection) const {
    return static_cast<int>(selection.size()) >= match.numberOfRounds;
  }

  const MatchState& match;
  const LeagueRules& rules;
  const GameStaticData::GameType gameType;
  std::vector<std::string> automatedArenaOrder;
};
