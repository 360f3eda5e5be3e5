#pragma once
#include "battle/engine/live/MatchReferee.h"
#include "battle/engine/live/MultiplayerController.h"
#include "battle/engine/match/GameMaster.h"
#include "battle/engine/records/LiveMatchRecord.h"
#include "services/MatchRoomsInMemory.h"
#include "tests/battle/engine/WholeMatches.h"

// One device of a live match.
struct LiveDevice : MatchServices, private BattleView {
  std::unique_ptr<MatchRoomsInMemory> rooms;
  std::shared_ptr<PlayerData> playerData = std::make_shared<PlayerData>();
  std::shared_ptr<PlayerData> opponentData = std::make_shared<PlayerData>();
  std::shared_ptr<GameConfig> gameConfig = std::make_shared<GameConfig>();
  std::shared_ptr<GameOutcome> outcome;
  std::unique_ptr<GameMaster> match;
  std::unique_ptr<MultiplayerController> link;
  std::map<std::string, std::string> scoredTurns;  // by turn; the host's side first
  Json kept;                                       // for the case that this game is killed
  std::vector<std::string> errors;                 // that the operator would see
  std::string voidText, waiting, taunt;
  std::optional<BattleStatusResponse> status;
  std::function<std::optional<bool>()> hasWon = [] { return std::nullopt; };  // as the operator sees it
  std::function<BattleStatusResponse()> ask;  // the operator, without a `status`

  void Create(const BattleCatalogue& catalogue, const Clock& clock, uint64_t seed) {
    GameStaticData::gameConfig = gameConfig;
    GameStaticData::playerData = playerData;
    GameStaticData::opponentData = opponentData;
    match =
        std::make_unique<GameMaster>(static_cast<BattleView&>(*this), catalogue, *this, clock, Random(seed));
    outcome = GameStaticData::gameOutcome;
    link = std::make_unique<MultiplayerController>(*match, *rooms, clock);
    match->multiplayerController = link.get();
  }
  void Frame() {
    rooms->Poll();
    match->Update();
  }
  // "won STANDARD", "lost TIMEOUT", "void LK_..."; empty while the match runs
  std::string End() const {
    if (!match->gameOver) return "";
    if (!voidText.empty()) return "void " + voidText;
    const std::map<GameOutcome::WinCondition, std::string> names = {
        {GameOutcome::WinCondition::STANDARD, "STANDARD"},
        {GameOutcome::WinCondition::CONCEDE, "CONCEDE"},
        {GameOutcome::WinCondition::TIMEOUT, "TIMEOUT"}};
    return (outcome->gameWon ? "won " : "lost ") + names.at(outcome->winCondition);
  }

 private:
  Routine ShowTurnScore(PlayerValues& side) override {
    if (side.IsOpponents()) return {};  // the player's comes last
    const PlayerValues* sides[] = {&match->myPlayerValues, &match->opponentPlayerValues};
    if (!match->host) std::swap(sides[0], sides[1]);
    scoredTurns[PlayerData::TurnKey(match->roundNumber, match->turnNumber)] =
        Describe(*sides[0]) + "\n" + Describe(*sides[1]);
    return {};
  }
  void MatchResumed() override { EXPECT_FALSE(match->roundLozenges.empty()) << "the table shows them"; }
  void ShowAbortGamePopup(const std::string& textKey) override { voidText = textKey; }
  void ShowWaiting(std::string_view text) override { waiting = text; }
  void ShowOpponentTaunt(const std::string& key) override { taunt = key; }

  std::string CustomerId() const override { return playerData->custId; }
  void CheckBattleStatus(const std::string&, std::function<void(const BattleStatusResponse*)> done) override {
    const auto answer = status ? status : ask ? std::optional(ask()) : std::nullopt;
    done(answer ? &*answer : nullptr);
  }
  void AbortBattle(const std::string&, const Json&, std::function<void(bool, int)> done) override {
    constexpr int isDecided = 335;
    const auto won = hasWon();
    if (!won) return done(true, 0);
    status = {.status = "COMPLETED", .hostId = playerData->custId, .hostWon = *won, .guestWon = !*won};
    done(false, isDecided);
  }
  void KeepMatch(const Json& record) override { kept = record; }
  void WriteDiagnostics(const std::string& path, const Json& value) override {
    if (!path.starts_with("gameLog/transcript")) errors.push_back(path + " " + JsonText(value));
  }
};

// Two devices in a room, each at its own pace, and players who place cards here and there.
class LiveMatch {
 public:
  Clock clock;
  RoomsInMemory shared{clock};
  LiveDevice host, guest;
  bool connectionsBreak = false;
  LeagueRules rules;
  size_t patience = 8;  // frames in which a player ends the turn, on average

  // A device's way to the room.
  using Line = std::function<std::unique_ptr<MatchRoomsInMemory>(RoomsInMemory&, bool isHost)>;
  static std::unique_ptr<MatchRoomsInMemory> SoundLine(RoomsInMemory& shared, bool) {
    return std::make_unique<MatchRoomsInMemory>(shared);
  }

  LiveMatch(const TestCatalogue& catalogue, uint64_t seed, Line line = SoundLine)
      : catalogue(catalogue), random(seed), line(std::move(line)) {
    clock.DriveByHand(1'700'000'000'000);
    std::vector<std::string> codes;
    for (const auto& card : catalogue.cards) codes.push_back(card->code);
    for (LiveDevice* device : {&host, &guest}) {
      const bool isHost = device == &host;
      device->rooms = this->line(shared, isHost);
      device->playerData->custId = isHost ? "100" : "200";
      device->playerData->deck = random.Pick(codes, 18);
      device->gameConfig->host = isHost;
      device->gameConfig->gameID = std::to_string(seed);
      device->ask = [this, device] { return StatusFor(*device); };
      device->rooms->Connect({.userId = device->playerData->custId, .version = "1.0"});
      device->rooms->Poll();
    }
    host.rooms->CreateRoom("room", {.playerTtl = 10'000});
    host.rooms->Poll();
    guest.rooms->JoinRoom("room");
    for (LiveDevice* device : {&host, &guest}) device->rooms->Poll();
  }

  void Begin() {
    Draw();
    *host.opponentData = *guest.playerData;
    *guest.opponentData = *host.playerData;
    for (LiveDevice* device : {&host, &guest}) device->Create(catalogue, clock, random.Index(1000));
    for (LiveDevice* device : {&host, &guest}) {
      // As the search keeps it.
      device->kept =
          ToJson(LiveMatchRecord::Of(*device->gameConfig, *device->playerData, *device->opponentData));
      device->match->SetupGame();
    }
  }

  // The operator's part: from now on both play, or have lost.
  void Draw() {
    const std::string text = JsonText(ToJson(rules));
    Random chance(random.Index(1000));
    MatchRecord::Terms terms{.rules = text, .arenas = referee.DrawArenas(text, "LEAGUE", chance)};
    for (LiveDevice* device : {&host, &guest})
      terms.decks[device->playerData->custId] = device->playerData->deck;
    Populate(*host.playerData, {{"rules", text}, {"roundOrder", terms.arenas}});
    shared.hall.Begin("room", terms, clock.UtcNow());
  }
  const MatchRecord& Record() const { return *shared.hall.Record("room"); }
  // As the operator judges it when this player says that the match is over.
  std::optional<bool> HostHasWon(const LiveDevice& says) const {
    const auto replay = [&] {
      Replay soFar = Replay::Impossible;
      return referee(Record(), says.gameConfig->gameID, soFar);
    };
    return MatchJudge(Record(), clock.UtcNow()).HostHasWon(says.playerData->custId, true, replay);
  }

  // The operator's last word, as soon as one of them has said that the match is over.
  std::optional<std::optional<bool>> settled;
  void Settle(const LiveDevice& says) {
    if (!settled) settled = HostHasWon(says);
  }
  // As the operator answers this device.
  BattleStatusResponse StatusFor(const LiveDevice& asks) {
    if (!settled && !MatchJudge(Record(), clock.UtcNow()).IsOver()) return {.status = "STARTED"};
    Settle(asks);
    if (!*settled) return {.status = "VOID"};
    return {.status = "COMPLETED",
            .hostId = "100",
            .guestId = "200",
            .hostWon = **settled,
            .guestWon = !**settled};
  }

  bool IsOver() const { return host.match->gameOver && guest.match->gameOver; }
  // Whether this player has, as the operator judges it once one of them says that the match is over.
  std::optional<bool> HasWon(const LiveDevice& device, const LiveDevice& says) const {
    const auto hostHasWon = settled ? *settled : HostHasWon(says);
    return hostHasWon ? std::optional(*hostHasWon == (&device == &host)) : std::nullopt;
  }
  void Frame() {
    clock.Advance(0.1);
    for (LiveDevice* device : {&host, &guest}) {
      if (random.Index(3) == 0) continue;  // a slow device
      if (connectionsBreak && random.Index(150) == 0 && device->rooms->IsConnected())
        device->rooms->LoseConnection(DisconnectCause::ConnectionLost);
      device->Frame();
      if (device->match->DragEnabled()) Act(*device->match);
    }
  }
  // A device loses all but what it has kept, and comes back after a while.
  void Kill(LiveDevice& device) {
    Stop(device);
    clock.Advance(3);
    StartAgain(device);
  }
  void Stop(LiveDevice& device) {
    device.link.reset();
    device.match.reset();
    device.rooms = line(shared, &device == &host);
  }
  void StartAgain(LiveDevice& device) {
    const auto record = FromJson<LiveMatchRecord>(ParseJson(JsonText(device.kept)));
    device.rooms->Connect({.userId = record.playerData.custId, .version = "1.0"});
    device.rooms->Poll();
    device.rooms->RejoinRoom("room");
    device.rooms->Poll();
    record.Restore();
    device.gameConfig = GameStaticData::gameConfig;
    device.playerData = GameStaticData::playerData;
    device.opponentData = GameStaticData::opponentData;
    device.Create(catalogue, clock, random.Index(1000));
    device.match->SetupGame();
  }
  void PlayToTheEnd() {
    if (!host.match) Begin();
    for (int frame = 0; frame < 20'000 && !IsOver(); frame++) Frame();
  }
  // Until cards can be placed on both devices.
  void BeginPlaying() {
    Begin();
    for (int frame = 0; frame < 100; frame++) {
      clock.Advance(0.1);
      for (LiveDevice* device : {&host, &guest}) device->Frame();
    }
  }
  void Act(GameMaster& match) {
    const GameCards cards = match.myPlayerValues.CardsNotInDeck();
    if (cards.empty() || random.Index(patience) == 0) return match.PlayCards();
    GameCard& card = *random.Pick(cards);
    const bool isPlaced = match.PlaceCard(card, static_cast<CardInPlaySlot>(random.Int(0, 3)));
    if (!isPlaced) match.TakeBackCard(card);
  }

 private:
  const TestCatalogue& catalogue;
  const MatchReferee referee{std::shared_ptr<const BattleCatalogue>(std::shared_ptr<void>(), &catalogue)};
  Random random;
  const Line line;
};
