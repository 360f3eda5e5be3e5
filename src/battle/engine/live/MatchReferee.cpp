#include "battle/engine/live/MatchReferee.h"

#include "battle/engine/live/MultiplayerController.h"
#include "battle/engine/match/GameMaster.h"
#include "services/MatchRoomsInMemory.h"

namespace {

// What counts of a side: not what it says of the result.
PlayerData MovesOf(const MatchRecord::Side& side, const std::string& rules) {
  PlayerData moves;
  for (const char* name : {"deck", "roundOrder", "turnData"})
    if (const Json* value = FindMember(side.properties, name)) Populate(moves, {{name, *value}});
  moves.custId = side.customer;
  moves.rules = rules;
  moves.gameState.ready = true;
  return moves;
}

// One side's device, without a screen and in a room of its own.
class Device : MatchServices {
 public:
  bool othersFoul = false;
  std::optional<bool> won;
  // For what the other side is to send; later ones come earlier in a match.
  enum Waiting { ForNothing, ForPlacedCards, ForDrawnCards, ForArenas } waiting = ForNothing;
  std::shared_ptr<PlayerData> me = std::make_shared<PlayerData>(), other = std::make_shared<PlayerData>();

  Device(const MatchRecord& record, bool isHost, const std::string& id, const std::string& rules) {
    *me = MovesOf(isHost ? record.host : record.guest, rules);
    *other = MovesOf(isHost ? record.guest : record.host, rules);
    GameStaticData::ClearData();
    GameStaticData::gameConfig = std::make_shared<GameConfig>();
    GameStaticData::gameConfig->gameID = id;
    GameStaticData::gameConfig->host = isHost;
    GameStaticData::playerData = me;
    GameStaticData::opponentData = other;
  }
  ~Device() override { GameStaticData::ClearData(); }

  void Play(const BattleCatalogue& catalogue) {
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
    match.SetupGame();
    int end = mostFrames;
    for (int frame = 0; frame < end && !match.gameOver && !isStopped; frame++) {
      if (!match.isReplaying) end = std::min(end, frame + toBeginTurn);
      clock.Advance(0.1);
      rooms.Poll();
      match.Update();
    }
    using State = MatchState::GameState;
    waiting = match.gameState == State::GAME_START             ? ForArenas
              : match.gameState == State::DRAWING_CARDS        ? ForDrawnCards
              : match.takenTurn && !match.opponentTurnComplete ? ForPlacedCards
                                                               : ForNothing;
    const GameOutcome& outcome = *GameStaticData::gameOutcome;
    if (match.gameOver && outcome.winCondition == GameOutcome::WinCondition::STANDARD) won = outcome.gameWon;
  }

 private:
  bool isStopped = false;

  std::string CustomerId() const override { return me->custId; }
  void AbortBattle(const std::string&, const Json& data, std::function<void(bool, int)>) override {
    const std::string reason = ValueOr(data, "reason", "");
    othersFoul |= reason == "minusEnergy" || reason == "unusableRoundOrder" || reason == "unusableDeck";
    isStopped = true;
  }
  void WriteDiagnostics(const std::string& path, const Json&) override {
    othersFoul |= path.starts_with("gameLog/error") && path.ends_with("opponent");
  }
};

// About a round that was played.
bool HasLied(const MatchRecord::Side& side, const PlayerData& truth) {
  const Json* rounds = FindMember(side.properties, "roundData");
  return rounds && std::ranges::any_of(truth.roundData, [&](const auto& round) {
           const Json* told = FindMember(*rounds, round.first);
           return told && ValueOr(*told, "hostWon", false) != round.second.hostWon;
         });
}

}  // namespace

Replay MatchReferee::operator()(const MatchRecord& match, const std::string& id,
                                const std::string& rules) const {
  const auto play = [&](bool isHost) {
    Device device(match, isHost, id, rules);
    device.Play(*catalogue);
    return device;
  };
  const Device host = play(true), guest = play(false);
  if (host.othersFoul != guest.othersFoul) return host.othersFoul ? Replay::HostWon : Replay::GuestWon;
  if (host.won && guest.won && *host.won != *guest.won) return *host.won ? Replay::HostWon : Replay::GuestWon;
  if (host.won || guest.won) return Replay::Impossible;
  const bool hostLied = HasLied(match.host, *host.me), guestLied = HasLied(match.guest, *host.me);
  if (hostLied != guestLied) return guestLied ? Replay::HostWon : Replay::GuestWon;
  if (match.host.Says("ready") != match.guest.Says("ready"))
    return match.host.Says("ready") ? Replay::GuestMustMove : Replay::HostMustMove;
  if (host.waiting != guest.waiting)
    return host.waiting > guest.waiting ? Replay::GuestMustMove : Replay::HostMustMove;
  return Replay::Unfinished;
}
