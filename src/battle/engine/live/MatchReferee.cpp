#include "battle/engine/live/MatchReferee.h"

#include "battle/engine/live/MultiplayerController.h"
#include "battle/engine/live/RoundLozengeShuffler.h"
#include "battle/engine/match/GameMaster.h"
#include "services/MatchRoomsInMemory.h"

namespace {

// What counts of a side: not what it says of the result.
PlayerData MovesOf(const MatchRecord& match, const MatchRecord::Side& side) {
  PlayerData moves;
  moves.custId = side.customer;
  moves.deck = match.terms.decks.at(side.customer);
  moves.rules = match.terms.rules;
  if (&side == &match.host) Populate(moves, {{"roundOrder", match.terms.arenas}});
  moves.turnData = side.said.turnData;
  moves.gameState.ready = true;
  return moves;
}

// One side's device, without a screen and in a room of its own.
class Device : MatchServices {
 public:
  static constexpr int never = std::numeric_limits<int>::max();
  int othersFoul = never;  // the turn of the match in which the other side first broke the rules
  std::optional<bool> won;
  bool isDraw = false;
  std::shared_ptr<PlayerData> me = std::make_shared<PlayerData>(), other = std::make_shared<PlayerData>();

  Device(const MatchRecord& record, bool isHost, const std::string& id) {
    *me = MovesOf(record, isHost ? record.host : record.guest);
    *other = MovesOf(record, isHost ? record.guest : record.host);
    GameStaticData::ClearData();
    GameStaticData::gameConfig = std::make_shared<GameConfig>();
    GameStaticData::gameConfig->gameID = id;
    GameStaticData::gameConfig->host = isHost;
    GameStaticData::playerData = me;
    GameStaticData::opponentData = other;
  }
  ~Device() override { GameStaticData::ClearData(); }

  void Play(const BattleCatalogue& catalogue, const std::function<void(int lead)>& wentOn) {
    constexpr int mostFrames = 5000, toBeginTurn = 100;
    Clock clock;
    clock.DriveByHand(0);
    RoomsInMemory shared(clock);
    MatchRoomsInMemory rooms(shared), others(shared);
    for (const auto& [player, side] : {std::pair(&rooms, me), {&others, other}}) {
      player->Connect({.userId = side->custId, .version = ""});
      player->Poll();
      player == &rooms ? player->CreateRoom("match", {}) : player->JoinRoom("match");
      player->Poll();
    }
    rooms.Poll();
    BattleView noScreen;
    GameMaster match(noScreen, catalogue, *this, clock, Random(1));
    MultiplayerController link(match, rooms, clock);
    match.multiplayerController = &link;
    turn = &match.absoluteTurnNumber;
    match.SetupGame();
    int end = mostFrames;
    for (int frame = 0; frame < end && !match.gameOver && !isStopped; frame++) {
      if (!match.isReplaying) end = std::min(end, frame + toBeginTurn);
      clock.Advance(0.1);
      rooms.Poll();
      match.Update();
      wentOn(match.myPlayerValues.roundsWon - match.opponentPlayerValues.roundsWon);
    }
    // The other side has begun another turn than this one, or without its cards.
    const bool isAwaited = match.gameState == MatchState::GameState::DRAWING_CARDS && !match.gameOver;
    if (isAwaited && std::ssize(other->turnData) > match.absoluteTurnNumber) SeeFoul();
    const GameOutcome& outcome = *GameStaticData::gameOutcome;
    if (match.gameOver && outcome.winCondition == GameOutcome::WinCondition::STANDARD) won = outcome.gameWon;
  }

 private:
  bool isStopped = false;
  const int* turn = nullptr;

  void SeeFoul() { othersFoul = std::min(othersFoul, *turn); }
  std::string CustomerId() const override { return me->custId; }
  void AbortBattle(const std::string&, const Json& data, std::function<void(bool, int)>) override {
    const std::string reason = ValueOr(data, "reason", "");
    if (reason == "minusEnergy" || reason == "unusableDeck") SeeFoul();
    isDraw = reason == GameMaster::draw;
    isStopped = true;
  }
  void WriteDiagnostics(const std::string& path, const Json&) override {
    if (path.starts_with("gameLog/error") && path.ends_with("opponent")) SeeFoul();
  }
};

// About a round that was played, and that both devices saw alike.
bool HasLied(const MatchRecord::Side& side, const Device& host, const Device& guest) {
  return std::ranges::any_of(host.me->roundData, [&](const auto& round) {
    const RoundObject *told = side.said.roundData.Find(round.first),
                      *seen = guest.me->roundData.Find(round.first);
    const bool hostWon = round.second.hostWon;
    return told && seen && seen->hostWon == hostWon && told->hostWon != hostWon;
  });
}

Replay Ahead(int hostsLead) {
  return hostsLead > 0 ? Replay::HostWon : hostsLead < 0 ? Replay::GuestWon : Replay::Impossible;
}

// Two devices that play by the same rules can't see different winners of a round: the rules have a fault, for
// which neither player can be blamed. Who was ahead until then; empty when all is well.
std::optional<Replay> JudgeDisagreement(const Device& host, const Device& guest) {
  int hostsLead = 0;
  for (const auto& [key, round] : host.me->roundData) {
    const RoundObject* seen = guest.me->roundData.Find(key);
    if (seen && seen->hostWon != round.hostWon) return Ahead(hostsLead);
    hostsLead += round.hostWon ? 1 : -1;
  }
  return {};
}

}  // namespace

Replay MatchReferee::operator()(const MatchRecord& match, const std::string& id, Replay& soFar) const {
  const auto play = [&](bool isHost) {
    Device device(match, isHost, id);
    device.Play(*catalogue, [&](int lead) {
      if (isHost) soFar = Ahead(lead);
    });
    return device;
  };
  const Device host = play(true), guest = play(false);
  // After a foul nothing fits any more: the first one counts.
  if (host.othersFoul != guest.othersFoul)
    return host.othersFoul < guest.othersFoul ? Replay::HostWon : Replay::GuestWon;
  const bool hostLied = HasLied(match.host, host, guest), guestLied = HasLied(match.guest, host, guest);
  if (hostLied != guestLied) return guestLied ? Replay::HostWon : Replay::GuestWon;
  if (const auto ahead = JudgeDisagreement(host, guest)) return *ahead;
  if (host.isDraw && guest.isDraw) return Replay::Draw;
  if (host.won && guest.won) return *host.won ? Replay::HostWon : Replay::GuestWon;
  return Replay::Unfinished;
}

Json MatchReferee::DrawArenas(const std::string& rules, const std::string& gameType, Random& random) const {
  using GameType = GameStaticData::GameType;
  const auto read = FromJson<LeagueRules>(ParseJson(rules));
  if (const std::string problem = read.WhyUnplayable(); !problem.empty()) throw DataError(problem);
  BattleView noScreen;
  MatchState match(noScreen, *catalogue);
  match.numberOfRounds = read.numberOfRounds;
  const bool isCasual = gameType == "CASUAL";
  const RoundLozengeShuffler shuffler(match, read, isCasual ? GameType::CASUAL : GameType::LEAGUE);
  return ToJson(RoundLozengeShuffler::RoundOrder(shuffler.SetupArenaLozengesForGame(random)));
}
