#include "battle/engine/match/GameMaster.h"
#include "tests/battle/engine/WholeMatches.h"

namespace {

// One device of a live match. What it tells its link reaches the other device at once.
struct Device : LiveMatchLink {
  Device* peer = nullptr;
  BattleView view;
  MatchServices services;
  std::shared_ptr<PlayerData> playerData = std::make_shared<PlayerData>();
  std::shared_ptr<PlayerData> opponentData = std::make_shared<PlayerData>();
  std::shared_ptr<GameConfig> gameConfig = std::make_shared<GameConfig>();
  std::unique_ptr<GameMaster> match;
  std::vector<std::string> errors;

  void Create(const BattleCatalogue& catalogue, const Clock& clock, uint64_t seed) {
    GameStaticData::gameConfig = gameConfig;
    GameStaticData::playerData = playerData;
    GameStaticData::opponentData = opponentData;
    match = std::make_unique<GameMaster>(view, catalogue, services, clock, Random(seed));
    match->multiplayerController = this;
  }

  TurnObject& Turn(PlayerData& data, int round, int turn) {
    return data.turnData[PlayerData::TurnKey(round, turn)];
  }
  template <class Change>
  void Tell(Change change) {
    change(*playerData);
    change(*peer->opponentData);
    if (peer->match) peer->CheckOpponentTurnDataForTurn(peer->match->roundNumber, peer->match->turnNumber);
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
    Tell([&](PlayerData& data) { data.roundOrder = rounds; });
  }
  void SetCardsForTurn(const CardPositionCodes& cards, bool complete, int round, int turn) override {
    Tell([&](PlayerData& data) {
      Turn(data, round, turn).cards = cards;
      Turn(data, round, turn).complete |= complete;
    });
  }
  void SetReadyToStartTurn(int round, int turn) override {
    Tell([&](PlayerData& data) { Turn(data, round, turn).ready = true; });
  }
  void WriteTurnScores(int round, int turn, const TurnScoresObject& scores) override {
    Tell([&](PlayerData& data) { Turn(data, round, turn).summary = scores; });
  }
  void SetHostWonRound(bool hostWon, int round) override {
    Tell([&](PlayerData& data) { data.roundData[PlayerData::RoundKey(round)].hostWon = hostWon; });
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

class LiveMatch : public testing::Test {
 protected:
  void Begin(const TestCatalogue& catalogue, uint64_t seed) {
    clock.DriveByHand(0);
    Random random(seed);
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
    host.playerData->rules = JsonText(ToJson(rules));
    *host.opponentData = *guest.playerData;
    *guest.opponentData = *host.playerData;
    for (Device* device : {&host, &guest}) device->Create(catalogue, clock, random.Index(1000));
    for (Device* device : {&host, &guest}) device->match->SetupGame();
  }
  ~LiveMatch() override { GameStaticData::ClearData(); }

  void Frame() {
    clock.Advance(0.1);
    host.match->Update();
    guest.match->Update();
  }

  // Tries cards here and there, then ends the turn.
  static void PlayAtRandom(GameMaster& match, Random& random) {
    for (int tries = 0; tries < 8; tries++) {
      const GameCards cards = match.myPlayerValues.CardsNotInDeck();
      if (cards.empty()) break;
      GameCard& card = *random.Pick(cards);
      const auto slot = static_cast<CardInPlaySlot>(random.Int(0, 3));
      const GameCards played = match.myPlayerValues.CardsInPlay();
      const bool isFree = std::ranges::find(played, slot, &GameCard::inPlaySlot) == played.end();
      if (isFree) match.PlaceCard(card, slot);
      if (!isFree && card.position == CardPosition::IN_PLAY) match.TakeBackCard(card);
    }
    match.PlayCards();
  }

  Clock clock;
  LeagueRules rules;
  Device host, guest;
};

TEST_F(LiveMatch, BothDevicesReachTheSameState) {
  const TestCatalogue catalogue = TrickyCatalogue();
  for (uint64_t seed = 1; seed <= 12; seed++) {
    SCOPED_TRACE(seed);
    for (Device* device : {&host, &guest}) std::destroy_at(device), std::construct_at(device);
    Begin(catalogue, seed);
    Random random(seed);
    int turns = 0;
    for (int frame = 0; frame < 2000 && !(host.match->gameOver && guest.match->gameOver); frame++) {
      Frame();
      if (!host.match->DragEnabled() || !guest.match->DragEnabled()) continue;
      turns++;
      ASSERT_EQ(Describe(host.match->myPlayerValues), Describe(guest.match->opponentPlayerValues))
          << "turn " << turns;
      ASSERT_EQ(Describe(host.match->opponentPlayerValues), Describe(guest.match->myPlayerValues))
          << "turn " << turns;
      PlayAtRandom(*host.match, random);
      PlayAtRandom(*guest.match, random);
    }
    EXPECT_TRUE(host.match->gameOver && guest.match->gameOver);
    EXPECT_GE(turns, 9);
    EXPECT_EQ(host.errors, std::vector<std::string>());
    EXPECT_EQ(guest.errors, std::vector<std::string>());
  }
}

}  // namespace
