// Which open rooms suit the player. Windows widen along curves of the operator's configuration; one without a
// curve keeps nobody apart.
#include "account/Customer.h"
#include "cards/ownership/RWDeck.h"
#include "engine/core/World.h"
#include "engine/data/Log.h"
#include "engine/data/Unicode.h"
#include "matches/MatchmakingManager.h"
#include "matches/leagues/LeagueRequests.h"
#include "services/Services.h"

namespace {

using GameType = GameStaticData::GameType;

int Rounded(float value) { return static_cast<int>(std::nearbyint(value)); }

const MatchmakingThresholds& Curve(std::string_view type) {
  const auto& config = GameStaticData::gameConfig;
  return *GameStaticData::GetThreshold(config ? config->gameType : GameType::LEAGUE, type);
}

bool IsMissing(const MatchmakingThresholds& curve) { return curve.scaleMax == 0 && curve.valueMax == 0; }

int Widened(int window) {
  return Rounded(GameStaticData::multiplayerConfig.league_notification_multiplier *
                 static_cast<float>(window));
}

bool IsBetween(int value, int low, int high) {
  return std::min(low, high) <= value && value <= std::max(low, high);
}

int Level() { return Customer::Instance()->custProfile.level; }

// A league player outside of these tiers is not kept apart by the check. Nor is one who has no tier yet.
bool IsExempt(bool league, int RankCriteria::*first, int RankCriteria::*last) {
  if (!league) return false;
  const RankCriteria& criteria = GameStaticData::multiplayerConfig.rank_criteria;
  const int64_t tier = MatchmakingManager::LeagueTier();
  return tier == 0 || tier < criteria.*first || tier > criteria.*last;
}

// The preference that holds until when, in seconds since 1970, each opponent is avoided.
std::string AvoidedKey(GameType gameType) {
  if (gameType != GameType::LEAGUE && gameType != GameType::EVENT) return "";
  return Customer::Instance()->custId + (gameType == GameType::LEAGUE ? "_matchmaking_opponent_data_leagues"
                                                                      : "_matchmaking_opponent_data_events");
}

OrderedMap<std::string, int64_t> Avoided(const std::string& key) {
  const std::string stored = Services::Current().preferences.GetText(key);
  if (stored.empty()) return {};
  try {
    return FromJson<OrderedMap<std::string, int64_t>>(ParseJson(stored));
  } catch (const DataError& error) {
    LogWarning("Opponents met lately can't be read: {}", error.what());
    return {};
  }
}

}  // namespace

int64_t MatchmakingManager::LeagueTier() {
  const auto& tier = Customer::Instance()->Get<LeagueProgress>().currentTier;
  return tier ? tier->tier : 0;
}

std::string MatchmakingManager::RoomTypeOf(GameType gameType) {
  return ToUpper(std::string(GameStaticData::NameOf(gameType)));
}

bool MatchmakingManager::Suits(const RoomInfo& room, GameType gameType) {
  const Json& host = room.properties;
  const std::string custId = ValueOr(host, "custId", "");
  const bool league = gameType == GameType::LEAGUE;
  const int level = ValueOr(host, "C2", 0);
  return ValueOr(host, "gameType", "") == RoomTypeOf(gameType) && custId != Customer::Instance()->custId &&
         CheckCachedOpponentData(custId, gameType) &&
         MyEloIsWithinRange(ValueOr(host, "C0", 0), static_cast<int>(EloFor(gameType)), league) &&
         MyLevelIsWithinRange(level, league) &&
         MyDeckStrengthIsWithinRange(Rounded(ValueOr(host, "C1", 0.0f)), level, league) &&
         MyRankMatches(ValueOr(host, "C3", -1), league);
}

bool MatchmakingManager::MyEloIsWithinRange(int opponentElo, int myElo, bool league) {
  const MatchmakingThresholds& curve = Curve("elo");
  if (IsExempt(league, &RankCriteria::eloMinRank, &RankCriteria::eloMaxRank)) return true;
  if (IsMissing(curve) || (myElo >= curve.scaleMax && opponentElo >= curve.scaleMax)) return true;
  const bool isOnScale = myElo >= curve.scaleMin && myElo < curve.scaleMax;
  const int window = Widened(curve.ValueFor(isOnScale ? std::min(opponentElo, myElo) : myElo));
  return IsBetween(opponentElo, std::min(std::max(myElo - window, 0), curve.scaleMax), myElo + window);
}

bool MatchmakingManager::MyLevelIsWithinRange(int level, bool league) {
  const MatchmakingThresholds& curve = Curve("level");
  if (IsExempt(league, &RankCriteria::levelMinRank, &RankCriteria::levelMaxRank)) return true;
  const int mine = Level();
  if (IsMissing(curve) || (mine >= curve.scaleMax && level >= curve.scaleMax)) return true;
  const int window = Widened(curve.ValueFor(mine < curve.scaleMax ? std::min(mine, level) : mine));
  return IsBetween(level, std::max(mine - window, 0), mine + window);
}

bool MatchmakingManager::MyDeckStrengthIsWithinRange(int deckStrength, int opponentLevel, bool league) {
  const MatchmakingThresholds& curve = Curve("deck");
  if (IsExempt(league, &RankCriteria::deckMinRank, &RankCriteria::deckMaxRank)) return true;
  const auto& deck = Customer::Instance()->deck;
  if (!deck) return false;
  const int mine = Level();
  if (IsMissing(curve) || (mine >= curve.scaleMax && opponentLevel >= curve.scaleMax)) return true;
  const int window = curve.ValueFor(mine < curve.scaleMax ? std::min(mine, opponentLevel) : mine);
  const float strength = deck->GetStrength();
  return IsBetween(deckStrength, std::max(Rounded(strength - static_cast<float>(window)), 0),
                   Rounded(strength + static_cast<float>(window)));
}

// -1: the room's host has told no tier.
bool MatchmakingManager::MyRankMatches(int tier, bool league) {
  if (tier == -1 || !league || IsExempt(league, &RankCriteria::rankMinRank, &RankCriteria::rankMaxRank))
    return true;
  return tier == LeagueTier();
}

bool MatchmakingManager::CheckCachedOpponentData(const std::string& custId, GameType gameType) {
  const std::string key = AvoidedKey(gameType);
  if (key.empty()) return true;
  const OrderedMap<std::string, int64_t> avoided = Avoided(key);
  const int64_t* until = avoided.Find(custId);
  return !until || World::Current().clock.UtcSeconds() > *until;
}

void MatchmakingManager::UpdateCachedOpponentData(const std::string& custId, GameType gameType) {
  const std::string key = AvoidedKey(gameType);
  if (key.empty()) return;
  const int64_t now = World::Current().clock.UtcSeconds();
  OrderedMap<std::string, int64_t> avoided;
  for (const auto& [other, until] : Avoided(key))
    if (until >= now) avoided[other] = until;
  avoided[custId] = now + GameStaticData::multiplayerConfig.league_notification_clear_users_list_time;
  Services::Current().preferences.SetText(key, JsonText(ToJson(avoided)));
}
