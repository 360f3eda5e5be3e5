#include "matches/MatchmakingManager.h"

#include "account/Customer.h"
#include "cards/db/DatabaseManager.h"
#include "collection/decks/RWDeck.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "services/Services.h"

namespace {

Registered<MatchmakingManager> registered;

constexpr auto gameType = "CASUAL";

MatchRooms& Rooms() { return *Services::Current().rooms; }

int DeckStrength() {
  std::vector<int> cards;
  for (const std::string& code : GameStaticData::playerData->deck)
    if (const CardModel card = DatabaseManager::GetCardModelWithCode(code)) cards.push_back(card->id);
  return static_cast<int>(std::nearbyint(RWDeck::CopyOf("", cards).GetStrength()));
}

int Level() { return static_cast<int>(Customer::Instance()->custProfile.level); }
int Elo() { return static_cast<int>(Customer::Instance()->casualEloRating); }

const MatchmakingThresholds& Curve(std::string_view type) {
  return *GameStaticData::GetThreshold(GameStaticData::GameType::CASUAL, type);
}

// A configuration without the curve keeps nobody apart.
bool IsMissing(const MatchmakingThresholds& curve) { return curve.scaleMax == 0 && curve.valueMax == 0; }

int Widened(int window) {
  return static_cast<int>(
      std::nearbyint(GameStaticData::multiplayerConfig.league_notification_multiplier * window));
}

bool IsBetween(int value, int low, int high) {
  return std::min(low, high) <= value && value <= std::max(low, high);
}

}  // namespace

void MatchmakingManager::Awake() {
  Rooms().connected.Add(this, &MatchmakingManager::ConnectAndJoinLobby);
  Rooms().roomListChanged.Add(this, &MatchmakingManager::RoomListChanged);
}

Routine MatchmakingManager::FetchMultiplayerConfig() {
  constexpr int64_t longestWait = 5000;
  const auto answered = std::make_shared<bool>(false);
  Services::Current().database.Reference("multiplayer_config").Read([answered](const DataSnapshot& snapshot) {
    *answered = true;
    if (!snapshot.value.is_object()) return;
    try {
      GameStaticData::multiplayerConfig = FromJson<MultiplayerConfig>(snapshot.value);
    } catch (const DataError& error) {
      LogWarning("Multiplayer configuration: {}", error.what());
    }
  });
  const int64_t end = world().clock.UtcNow() + longestWait;
  co_await Until([this, answered, end] { return *answered || world().clock.UtcNow() >= end; });
}

// --- The lobby ---

void MatchmakingManager::ConnectAndJoinLobby() {
  if (Rooms().InLobby()) return;
  hasRoomList = false;
  cachedRoomList.clear();
  if (Rooms().IsConnected()) return Rooms().JoinLobby();
  Rooms().Connect({.userId = Customer::Instance()->custId, .version = "1"});
}

void MatchmakingManager::RoomListChanged(const std::vector<RoomInfo>& changes) {
  hasRoomList = true;
  for (const RoomInfo& room : changes) {
    if (room.removed) {
      cachedRoomList.erase(room.name);
    } else {
      cachedRoomList[room.name] = room;
    }
  }
}

std::string MatchmakingManager::TakeBestRoom() {
  std::string best;
  int smallestDistance = std::numeric_limits<int>::max();
  for (const auto& [name, room] : cachedRoomList) {
    if (!Suits(room)) continue;
    const int distance = std::abs(Elo() - ValueOr(room.properties, "C0", 0));
    if (distance >= smallestDistance) continue;
    smallestDistance = distance;
    best = name;
  }
  cachedRoomList.erase(best);
  return best;
}

bool MatchmakingManager::Suits(const RoomInfo& room) {
  const Json& host = room.properties;
  const int level = ValueOr(host, "C2", 0);
  return ValueOr(host, "gameType", "") == gameType &&
         ValueOr(host, "custId", "") != Customer::Instance()->custId &&
         MyEloIsWithinRange(ValueOr(host, "C0", 0), Elo()) && MyLevelIsWithinRange(level) &&
         MyDeckStrengthIsWithinRange(ValueOr(host, "C1", 0), level);
}

void MatchmakingManager::CreateRoom() {
  const Customer& me = *Customer::Instance();
  Rooms().CreateRoom("", {.playerTtl = 10000,
                          .properties = {{"C0", Elo()},
                                         {"C1", DeckStrength()},
                                         {"C2", Level()},
                                         {"C3", 0},
                                         {"nickname", me.nickname()},
                                         {"custId", me.custId},
                                         {"gameType", gameType}},
                          .lobbyProperties = {"C0", "C1", "C2", "C3", "nickname", "custId", "gameType"}});
}

// --- What the players tell each other ---

void MatchmakingManager::CreatePlayerData() {
  const Customer& customer = *Customer::Instance();
  PlayerData& me = *GameStaticData::playerData;
  me.nickname = customer.ShownNickname();
  me.custId = customer.custId;
  me.rank = customer.custProfile.rank;
  if (Rooms().IsMaster()) {
    me.rules = ToJson(GameStaticData::gameConfig->gameRules).dump();
    Rooms().SetProperties({{"rules", me.rules}});
  }
  Rooms().SetProperties({{"nickname", me.nickname},
                         {"deck", me.deck},
                         {"custId", me.custId},
                         {"rank", me.rank},
                         {"cardBack", me.cardBack},
                         {"gameCardBack", me.gameCardBack},
                         {"deckSleeve", me.deckSleeve}});
}

bool MatchmakingManager::ReadOpponent(const RoomPlayer& player, PlayerData& opponent) {
  Json known = Json::object();
  for (const char* name : {"nickname", "deck", "rank", "cardBack", "gameCardBack", "deckSleeve", "rules"})
    if (const Json* value = FindMember(player.properties, name)) known[name] = *value;
  try {
    opponent = FromJson<PlayerData>(known);
  } catch (const DataError& error) {
    LogWarning("Opponent's properties: {}", error.what());
    return false;
  }
  opponent.custId = player.userId;  // the operator vouches for it
  const std::set<std::string> cards(opponent.deck.begin(), opponent.deck.end());
  return static_cast<int>(opponent.deck.size()) == RWDeck::DeckSize() &&
         cards.size() == opponent.deck.size() && std::ranges::all_of(cards, [](const std::string& code) {
           return DatabaseManager::GetCardModelWithCode(code) != nullptr;
         });
}

// --- Ranges ---

bool MatchmakingManager::MyEloIsWithinRange(int opponentElo, int myElo) {
  const MatchmakingThresholds& curve = Curve("elo");
  if (IsMissing(curve) || (myElo >= curve.scaleMax && opponentElo >= curve.scaleMax)) return true;
  const bool isOnScale = myElo >= curve.scaleMin && myElo < curve.scaleMax;
  const int window = Widened(curve.ValueFor(isOnScale ? std::min(opponentElo, myElo) : myElo));
  return IsBetween(opponentElo, std::min(std::max(myElo - window, 0), curve.scaleMax), myElo + window);
}

bool MatchmakingManager::MyLevelIsWithinRange(int level) {
  const MatchmakingThresholds& curve = Curve("level");
  const int mine = Level();
  if (IsMissing(curve) || (mine >= curve.scaleMax && level >= curve.scaleMax)) return true;
  const int window = Widened(curve.ValueFor(mine < curve.scaleMax ? std::min(mine, level) : mine));
  return IsBetween(level, std::max(mine - window, 0), mine + window);
}

bool MatchmakingManager::MyDeckStrengthIsWithinRange(int deckStrength, int opponentLevel) {
  const MatchmakingThresholds& curve = Curve("deck");
  const int mine = Level();
  if (IsMissing(curve) || (mine >= curve.scaleMax && opponentLevel >= curve.scaleMax)) return true;
  const int window = curve.ValueFor(mine < curve.scaleMax ? std::min(mine, opponentLevel) : mine);
  return IsBetween(deckStrength, std::max(DeckStrength() - window, 0), DeckStrength() + window);
}
