#include "battle/engine/live/MultiplayerController.h"

#include "battle/engine/match/GameMaster.h"
#include "battle/engine/records/LiveMatchRecord.h"
#include "engine/data/Log.h"

using WinCondition = GameOutcome::WinCondition;

MultiplayerController::MultiplayerController(GameMaster& gameMaster, MatchRooms& rooms, const Clock& clock)
    : gameMaster(gameMaster),
      rooms(rooms),
      clock(clock),
      config(GameStaticData::multiplayerConfig),
      gameConfig(GameStaticData::gameConfig),
      playerData(GameStaticData::playerData),
      opponentData(GameStaticData::opponentData),
      diagnostics(gameMaster.Services(), GameStaticData::gameConfig->gameID, rooms.Me().version) {
  rooms.disconnected.Add(this, &MultiplayerController::OnDisconnected);
  rooms.joinedRoom.Add(this, &MultiplayerController::OnJoinedRoom);
  rooms.joinRoomFailed.Add(this, &MultiplayerController::OnJoinRoomFailed);
  rooms.playerEntered.Add(this, &MultiplayerController::OnPlayerEnteredRoom);
  rooms.playerPropertiesChanged.Add(this, [this](const RoomPlayer& player, const Json& changed) {
    OnPlayerPropertiesUpdate(player, changed, false);
  });
}

void MultiplayerController::SwitchOff() {
  ShowWaiting("");
  gameMaster.Services().KeepMatch(nullptr);
  reconnectTime.reset();
  rooms.disconnected.RemoveOwner(this);
  rooms.joinedRoom.RemoveOwner(this);
  rooms.joinRoomFailed.RemoveOwner(this);
  rooms.playerEntered.RemoveOwner(this);
  rooms.playerPropertiesChanged.RemoveOwner(this);
}

// --- Writing ---

void MultiplayerController::SetCustomProperties(const Json& table, bool resend) {
  try {
    Populate(*playerData, table);
  } catch (const DataError& error) {
    return diagnostics.ParsingError("player", error.what());
  }
  if (gameMaster.isReplaying) return;  // the other device has it, and may be further on
  if (!rooms.SetProperties(table) && resend) propertiesToResend.push_back(table);
}

void MultiplayerController::ResendProperties() {
  std::erase_if(propertiesToResend, [this](const Json& table) { return rooms.SetProperties(table); });
  SendNewestTurn(true);
}

void MultiplayerController::SetGameState(const char* flag) {
  SetCustomProperties({{"gameState", {{flag, true}}}}, true);
}

void MultiplayerController::SetPlayerReady() { SetGameState("ready"); }
void MultiplayerController::SetGameComplete() { SetGameState("gameComplete"); }
void MultiplayerController::SetGameConceded() { SetGameState("gameConceded"); }
void MultiplayerController::SetGameAborted() { SetGameState("gameAborted"); }

void MultiplayerController::SendTaunt(const std::string& key) { SetCustomProperties({{"taunt", key}}, true); }

void MultiplayerController::SetRoundOrder(const std::vector<OrderedMap<std::string, int64_t>>& rounds) {
  SetCustomProperties({{"roundOrder", ToJson(rounds)}}, true);
}

void MultiplayerController::SetCardsForTurn(const CardPositionCodes& cards, bool complete, int round,
                                            int turn) {
  if (!gameMaster.playerIsReady)
    return LogInfo("Multiplayer - NOT READY Set Cards For Turn for Round {}-{} {}", round, turn, complete);
  const std::string key = PlayerData::TurnKey(round, turn);
  int64_t& drawn = playerData->turnData[key].drawn;
  if (drawn == 0) drawn = clock.UtcNow();
  Json& entry = turnProperties[key];
  entry["cards"] = ToJson(cards);
  if (complete) entry["complete"] = true;
  const bool isFirstOfTurn = !complete && !entry.contains("ready");
  SendNewestTurn(isFirstOfTurn);
  if (isFirstOfTurn && !gameMaster.isReplaying) KeepMatch();
}

// Of a game that was killed, which doesn't know how much of it had arrived.
void MultiplayerController::PublishMatch() {
  SetPlayerReady();
  if (gameMaster.host) SetRoundOrder(playerData->roundOrder);
  if (!roundProperties.empty()) SetCustomProperties({{"roundData", ToJson(roundProperties)}}, true);
  SendNewestTurn(true);
  KeepMatch();
}

// The end of the turn before comes along where the other device may have missed it. Once a round is decided
// the match counts its turns anew, but its last one is still the newest.
void MultiplayerController::SendNewestTurn(bool withPrevious) {
  if (turnProperties.empty()) return;
  const auto newest = std::prev(turnProperties.end());
  Json entries = Json::object();
  if (withPrevious && newest != turnProperties.begin()) {
    const auto& [key, turn] = *std::prev(newest);
    entries[key] = turn;  // first: the latest turn is the last one
  }
  entries[newest->first] = newest->second;
  SetCustomProperties({{"turnData", std::move(entries)}}, false);
}

void MultiplayerController::KeepMatch() {
  gameMaster.Services().KeepMatch(ToJson(LiveMatchRecord::Of(*gameConfig, *playerData, *opponentData)));
}

void MultiplayerController::SetReadyToStartTurn(int round, int turn) {
  if (!gameMaster.playerIsReady)
    return LogInfo("Multiplayer - NOT READY Set Ready To Start Round {}-{}", round, turn);
  const std::string key = PlayerData::TurnKey(round, turn);
  Json& entry = turnProperties[key];
  if (entry.contains("complete")) return;
  entry["ready"] = true;
  SetCustomProperties({{"turnData", {{key, entry}}}}, false);
}

void MultiplayerController::WriteTurnScores(int round, int turn, const TurnScoresObject& scores) {
  const std::string key = PlayerData::TurnKey(round, turn);
  Json& entry = turnProperties[key];
  entry["summary"] = ToJson(scores);
  SetCustomProperties({{"turnData", {{key, entry}}}}, true);
}

void MultiplayerController::SetHostWonRound(bool hostWon, int round) {
  roundProperties[PlayerData::RoundKey(round)]["hostWon"] = hostWon;
  SetCustomProperties({{"roundData", ToJson(roundProperties)}}, true);
}

// --- Reading ---

void MultiplayerController::SetupPlayers() {
  rooms.ChangeRoom({{"playerTtl", config.gameTTL}, {"emptyRoomTtl", config.gameTTL}});
  const RoomPlayer* me = rooms.LocalPlayer();
  if (!me) return;
  // What this device sent after it last kept the match, should it have been killed. The operator has told the
  // deck's order and the rules since.
  Json sent = me->properties;
  for (const char* name : {"deck", "rules"}) sent.erase(name);
  // Of a turn that it ended in a tunnel only the beginning has arrived.
  for (const auto& [key, turn] : playerData->turnData)
    if (turn.complete && sent.contains("turnData")) sent["turnData"].erase(key);
  if (!setup) Populate(*playerData, sent);
  for (const RoomPlayer& player : std::vector(rooms.Room()->players)) {
    if (player.number == me->number || player.userId == me->userId) continue;
    opponentNumber = player.number;
    if (!std::exchange(setup, true) && !gameMaster.isReplaying) KeepMatch();
    return OnPlayerPropertiesUpdate(player, player.properties, true);
  }
}

void MultiplayerController::OnPlayerPropertiesUpdate(const RoomPlayer& player, const Json& changed,
                                                     bool replay) {
  if (!setup || player.number != opponentNumber) return;
  try {
    Populate(*opponentData, AcceptableProperties(changed));
  } catch (const DataError& error) {
    return diagnostics.ParsingError("opponent", error.what());
  }
  opponentLastHeartbeat = 0;
  if (changed.contains("turnData"))
    CheckOpponentTurnDataForTurn(gameMaster.roundNumber, gameMaster.turnNumber);
  CheckGameState();
  const std::string taunt = ValueOr(changed, "taunt", "");
  if (!replay && !taunt.empty() && !gameMaster.gameOver) gameMaster.view->ShowOpponentTaunt(taunt);
}

// Who the opponent is, the deck and the rules were settled before the match and can't change in it; arenas
// can't once they are known.
Json MultiplayerController::AcceptableProperties(const Json& changed) const {
  Json accepted = Json::object();
  if (const Json* state = FindMember(changed, "gameState")) accepted["gameState"] = *state;
  const Json* order = FindMember(changed, "roundOrder");
  if (order && opponentData->roundOrder.empty()) accepted["roundOrder"] = *order;

  accepted["roundData"] = ValueOr(changed, "roundData", Json::object());
  Json& turns = accepted["turnData"] = ValueOr(changed, "turnData", Json::object());
  const auto& deck = opponentData->deck;
  for (auto& [key, turn] : turns.items()) {
    const Json* cards = FindMember(turn, "cards");
    if (!cards || !cards->is_object()) continue;  // reported when it is read
    Json known = Json::object();
    for (const auto& [code, place] : cards->items())
      if (std::ranges::find(deck, code) != deck.end()) AppendMember(known, code, place);
    turn["cards"] = std::move(known);
  }
  return accepted;
}

void MultiplayerController::CheckGameState() {
  const PlayerData::GameState& state = opponentData->gameState;
  if (state.gameConceded) gameMaster.GameOver(true, WinCondition::CONCEDE);
  if (state.gameAborted && !gameMaster.gameOver) {
    diagnostics.Disconnect(false, "Round Desync");
    gameMaster.DeclareGameVoid("opponentAborted");  // the backend hears it from both, or it isn't true
  }
  if (state.timeoutWin && !gameMaster.gameOver) AskWhoIsAway("Opponent Timeout Win");
}

void MultiplayerController::CheckOpponentDrawDataForTurn(int round, int turn) {
  const TurnObject* entry = opponentData->turnData.Find(PlayerData::TurnKey(round, turn));
  if (!entry || entry->cards.empty()) return;
  CardPositionCodes cards = entry->cards;
  for (auto& [code, place] : cards)
    if (place >= firstSlot) place = inHand;
  gameMaster.opponentDrawnCards = true;
  gameMaster.OpponentCardsUpdatedFromNetwork(cards, false);
}

void MultiplayerController::CheckOpponentTurnDataForTurn(int round, int turn) {
  TurnObject* entry = opponentData->turnData.Find(PlayerData::TurnKey(round, turn));
  if (!entry) return;
  entry->complete |= entry != &std::prev(opponentData->turnData.end())->second;  // the next one has begun
  if (entry->ready || entry->complete) gameMaster.opponentReadyToStartTurn = true;
  if (entry->cards.empty()) return;
  gameMaster.opponentDrawnCards = true;
  const CardPositionCodes cards = entry->cards;
  gameMaster.OpponentCardsUpdatedFromNetwork(cards, entry->complete);
}

// --- Comparing ---

Routine MultiplayerController::CheckIfTurnInSync(int round, int turn) {
  const std::string key = PlayerData::TurnKey(round, turn);
  const auto hasSummary = [this, key] {
    const TurnObject* entry = opponentData->turnData.Find(key);
    return entry && entry->summary.IsWritten();
  };
  if (!hasSummary()) co_await Until(hasSummary);
  WriteLogDataToFirebase();
  const TurnScoresObject& mine = playerData->turnData[key].summary;
  const TurnScoresObject& theirs = opponentData->turnData[key].summary;
  if (mine.myScore != theirs.oppScore || mine.oppScore != theirs.myScore) {
    diagnostics.Discrepancy(key, "score discrepancy");
  } else if (mine.myEnergyLeft != theirs.oppEnergyLeft || mine.oppEnergyLeft != theirs.myEnergyLeft) {
    diagnostics.Discrepancy(key, "energy discrepancy");
  }
}

Routine MultiplayerController::ValidateRound(int round, bool final, bool win) {
  constexpr double longestWait = 6;
  // Only time on a sound line counts: whoever left with a last move that hasn't arrived would lose the match.
  // Where the line breaks again and again it adds up.
  auto isDecided = [this, round, final, waited = 0.0]() mutable {
    if (IsHeard()) waited += clock.delta;
    return opponentData->roundData.contains(PlayerData::RoundKey(round)) || (final && waited >= longestWait);
  };
  if (!isDecided()) co_await Until(isDecided);
  if (CheckRoundDataForDiscrepancy(round)) {
    gameMaster.DeclareGameVoid("roundWinDiscrepancy");
  } else if (final) {
    gameMaster.GameOver(win, WinCondition::STANDARD);
  }
}

bool MultiplayerController::CheckRoundDataForDiscrepancy(int round) const {
  const std::string key = PlayerData::RoundKey(round);
  const RoundObject* mine = playerData->roundData.Find(key);
  const RoundObject* theirs = opponentData->roundData.Find(key);
  return mine && theirs && mine->hostWon != theirs->hostWon;
}

void MultiplayerController::WriteLogDataToFirebase() {
  if (setup) diagnostics.Transcript(*playerData, *opponentData);
}

void MultiplayerController::WriteDisconnectDataToFirebase(bool me, const std::string& reason) {
  diagnostics.Disconnect(me, reason);
}

void MultiplayerController::WriteParsingErrorToFirebase(const std::string& player, const std::string& error) {
  diagnostics.ParsingError(player, error);
}
