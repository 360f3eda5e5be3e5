#include "battle/engine/match/GameMaster.h"
#include "tests/battle/engine/WholeMatches.h"

namespace {

// One device of a live match. What it tells its link reaches the other device later, in the same order.
struct Device : LiveMatchLink, private BattleView {
  Device* peer = nullptr;
  MatchServices services;
  std::shared_ptr<PlayerData> playerData = std::make_shared<PlayerData>();
  std::shared_ptr<PlayerData> opponentData = std::make_shared<PlayerData>();
  std::shared_ptr<GameConfig> gameConfig = std::make_shared<GameConfig>();
  std::unique_ptr<GameMaster> match;
  std::deque<std::function<void(PlayerData&)>> inbox;
  std::vector<std::string> scoredTurns;  // the host's side first
  std::vector<std::string> errors;

  void Create(const BattleCatalogue& catalogue, const Clock& clock, uint64_t seed) {
    GameStaticData::gameConfig = gameConfig;
    GameStaticData::playerData = playerData;
    GameStaticData::opponentData = opponentData;
    match = std::make_unique<GameMaster>(static_cast<BattleView&>(*this), catalogue, services, clock,
                                         Random(seed));
    match->multiplayerController = this;
  }

  Routine ShowTurnScore(PlayerValues& side) override {
    if (side.IsOpponents()) return {};  // the player's comes last
    const PlayerValues* sides[] = {&match->myPlayerValues, &match->opponentPlayerValues};
    if (!match->host) std::swap(sides[0], sides[1]);
    scoredTurns.push_back(Describe(*sides[0]) + "\n" + Describe(*sides[1]));
    return {};
  }

  static TurnObject& Turn(PlayerData& data, int round, int turn) {
    return data.turnData[PlayerData::TurnKey(round, turn)];
  }
  void Tell(const std::function<void(PlayerData&)>& change) {
    change(*playerData);
    peer->inbox.push_back(change);
  }
  void Receive() {
    inbox.front()(*opponentData);
    inbox.pop_front();
    CheckOpponentTurnDataForTurn(match->roundNumber, match->turnNumber);
  }

  bool InRoom() const override { return true; }
  void HandleServerTimeout() override {}
  void SetupPlayers() override {}
  void MultiplayerUpdate() override {
    if (match->playerIsReadyToStart && !match->multiplayerGameStarted) match->StartMultiplayerGame();
  }
  void SetPlayerReady() override {
    Tell([](PlayerData& data) { data.gameState.ready = true; });
  }
  void SetRoundOrder(const std::vector<OrderedMap<std::string, int64_t>>& rounds) override {
    Tell([=](PlayerData& data) { data.roundOrder = rounds; });
  }
  void SetCardsForTurn(const CardPositionCodes& cards, bool complete, int round, int turn) override {
    Tell([=](PlayerData& data) {
      Turn(data, round, turn).cards = cards;
      Turn(data, round, turn).complete |= complete;
    });
  }
  void SetReadyToStartTurn(int round, int turn) override {
    Tell([=](PlayerData& data) { Turn(data, round, turn).ready = true; });
  }
  void WriteTurnScores(int round, int turn, const TurnScoresObject& scores) override {
    Tell([=](PlayerData& data) { Turn(data, round, turn).summary = scores; });
  }
  void SetHostWonRound(bool hostWon, int round) override {
    Tell([=](PlayerData& data) { data.roundData[PlayerData::RoundKey(round)].hostWon = hostWon; });
  }
  void SetGameComplete() override {}
  void SetGameConceded() override {}
  void SetGameAborted() override {}
  void CheckOpponentDrawDataForTurn(int round, int turn) override {
    const TurnObject* entry = opponentData->turnData.Find(PlayerData::TurnKey(round, turn));
    if (!entry || entry->cards.empty()) return;
    CardPositionCodes cards = entry->cards;
    for (auto& [code, place] : cards) place = std::min(place, 2);
    match->opponentDrawnCards = true;
    match->OpponentCardsUpdatedFromNetwork(cards, false);
  }
  void CheckOpponentTurnDataForTurn(int round, int turn) override {
    const TurnObject* entry = opponentData->turnData.Find(PlayerData::TurnKey(round, turn));
    if (!entry) return;
    if (entry->ready) match->opponentReadyToStartTurn = true;
    if (entry->cards.empty()) return;
    match->opponentDrawnCards = true;
    const CardPositionCodes cards = entry->cards;
    match->OpponentCardsUpdatedFromNetwork(cards, entry->complete);
  }
  Routine CheckIfTurnInSync(int, int) override { return {}; }
  Routine ValidateRound(int, bool final, bool win) override {
    if (final) match->GameOver(win, GameOutcome::WinCondition::STANDARD);
    return {};
  }
  void WriteLogDataToFirebase() override {}
  void WriteDisconnectDataToFirebase(bool, const std::string& reason) override { errors.push_back(reason); }
  void WriteParsingErrorToFirebase(const std::string&, const std::string& error) override {
    errors.push_back(error);
  }
  void SwitchOff() override {}
};

// Two devices, each at its own pace, and players who place cards here and there.
class LiveMatch {
 public:
  Device host, guest;

  LiveMatch(const TestCatalogue& catalogue, uint64_t seed) : random(seed) {
    clock.DriveByHand(0);
    std::vector<std::string> codes;
    for (const auto& card : catalogue.cards) codes.push_back(card->code);
    for (Device* device : {&host, &guest}) {
      const bool isHost = device == &host;
      device->peer = isHost ? &guest : &host;
      device->playerData->custId = isHost ? "100" : "200";
      device->playerData->deck = random.Pick(codes, 18);
      device->gameConfig->host = isHost;
      device->gameConfig->gameID = std::to_string(seed);
    }
    host.playerData->rules = JsonText(ToJson(LeagueRules()));
    *host.opponentData = *guest.playerData;
    *guest.opponentData = *host.playerData;
    for (Device* device : {&host, &guest}) device->Create(catalogue, clock, random.Index(1000));
    for (Device* device : {&host, &guest}) device->match->SetupGame();
  }
  ~LiveMatch() { GameStaticData::ClearData(); }

  bool IsOver() const { return host.match->gameOver && guest.match->gameOver; }
  void Frame() {
    clock.Advance(0.1);
    for (Device* device : {&host, &guest}) {
      if (random.Index(3) == 0) continue;  // a slow device
      while (!device->inbox.empty() && random.Index(3) != 0) device->Receive();
      device->match->Update();
      if (device->match->DragEnabled()) Act(*device->match);
    }
  }

 private:
  void Act(GameMaster& match) {
    const GameCards cards = match.myPlayerValues.CardsNotInDeck();
    if (cards.empty() || random.Index(8) == 0) return match.PlayCards();
    GameCard& card = *random.Pick(cards);
    const auto slot = static_cast<CardInPlaySlot>(random.Int(0, 3));
    const GameCards played = match.myPlayerValues.CardsInPlay();
    const bool isFree = std::ranges::find(played, slot, &GameCard::inPlaySlot) == played.end();
    if (isFree) match.PlaceCard(card, slot);
    if (!isFree && card.position == CardPosition::IN_PLAY) match.TakeBackCard(card);
  }

  Clock clock;
  Random random;
};

void ExpectBothDevicesToAgree(const TestCatalogue& catalogue, uint64_t matches) {
  for (uint64_t seed = 1; seed <= matches; seed++) {
    SCOPED_TRACE(seed);
    LiveMatch match(catalogue, seed);
    for (int frame = 0; frame < 20'000 && !match.IsOver(); frame++) match.Frame();
    ASSERT_TRUE(match.IsOver());
    ASSERT_GE(match.host.scoredTurns.size(), 9u);
    ASSERT_EQ(match.host.scoredTurns, match.guest.scoredTurns);
    ASSERT_EQ(match.host.errors, std::vector<std::string>());
    ASSERT_EQ(match.guest.errors, std::vector<std::string>());
  }
}

TEST(LiveMatch, BothDevicesReachTheSameState) { ExpectBothDevicesToAgree(TestCatalogue::FromContent(), 40); }

TEST(LiveMatch, EvenWithTheTrickiestAbilities) { ExpectBothDevicesToAgree(TrickyCatalogue(), 20); }

}  // namespace
