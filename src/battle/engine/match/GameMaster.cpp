#include "battle/engine/match/GameMaster.h"

#include <set>

#include "battle/engine/live/RoundLozengeShuffler.h"
#include "engine/data/Log.h"

GameMaster::GameMaster(BattleView& view, const BattleCatalogue& catalogue, MatchServices& services,
                       const Clock& clock, Random random)
    : MatchState(view, catalogue),
      gameDataTracker(*this, GameStaticData::gameConfig->gameType),
      random(std::move(random)),
      services(services),
      clock(clock),
      routines(clock),
      gameConfig(GameStaticData::gameConfig),
      gameOutcome(std::make_shared<GameOutcome>()) {
  if (!GameStaticData::playerData) GameStaticData::playerData = std::make_shared<PlayerData>();
  if (!GameStaticData::opponentData) GameStaticData::opponentData = std::make_shared<PlayerData>();
  GameStaticData::gameOutcome = gameOutcome;
  playerData = GameStaticData::playerData;
  opponentData = GameStaticData::opponentData;
  if (playerData->custId.empty()) playerData->custId = services.CustomerId();
}

void GameMaster::SetupGame() {
  gameID = gameConfig->gameID;
  isMultiplayerGame = !gameConfig->isBotGame;
  host = isMultiplayerGame && gameConfig->host;
  SetupPlayerData();
  BeginReplay();
  if (!SetupGameRules()) return DeclareGameVoid("unusableRules");
  LoadPlayerDeck();
  if (tutorialController) return Start(StartTutorialGame());
  if (isMultiplayerGame) return SetUpMultiplayerGame();
  SetUpBotGame();
}

void GameMaster::SetupPlayerData() {
  myPlayerValues.customerID = playerData->custId;
  opponentPlayerValues.customerID = opponentData->custId;
}

bool GameMaster::SetupGameRules() {
  LeagueRules& rules = gameConfig->gameRules;
  if (isMultiplayerGame) {
    // Both devices play by the host's rules, which come from outside.
    const std::string& text = (host ? playerData : opponentData)->rules;
    try {
      rules = FromJson<LeagueRules>(ParseJson(text));
    } catch (const DataError& error) {
      LogError("The match's rules can't be read: {}", error.what());
      return false;
    }
  }
  if (const std::string problem = rules.WhyUnplayable(); !problem.empty()) {
    LogError("The match's rules can't be played: {}", problem);
    return false;
  }

  startingEnergy = rules.startingEnergy;
  MatchState::baseEnergyPerTurn = rules.energyPerTurn;
  const auto cap = [](int value) {
    return value < 0 ? LeagueRules::noCap : std::min(value, LeagueRules::noCap);
  };
  energyCap = cap(rules.energyCap);
  minimumEnergy = rules.minimumEnergy;
  maxPowerPerTurn = cap(rules.maxPowerPerTurn);
  // A tutorial scene that set its own length keeps it.
  if (numberOfRounds == LeagueRules().numberOfRounds) numberOfRounds = rules.numberOfRounds;
  if (numberOfTurns == LeagueRules().numberOfTurns) numberOfTurns = rules.numberOfTurns;
  turnDuration = rules.turnDuration > 0 || !isMultiplayerGame ? rules.turnDuration : LeagueRules::longestTurn;
  for (PlayerValues* side : SidesInOrder()) {
    side->rulesAgent.SetAbilities(rules.abilities);
    side->baseEnergyPerTurn = rules.energyPerTurn;
    side->energyStartOfTurn = rules.startingEnergy;
  }
  view->UpdateManaBar();
  return true;
}

void GameMaster::LoadPlayerDeck() {
  if (myDeckCodes.empty()) {
    myDeckCodes = automatedDeckProperties.playerDeck.value_or(playerData->deck);
    const bool isShuffled = isMultiplayerGame || automatedDeckProperties.wontShufflePlayerDeck;
    if (!isShuffled) random.Shuffle(myDeckCodes);  // the operator has shuffled those of a live match
  }
  std::vector<int>& deckUsed = gameConfig->deckUsed;
  deckUsed.resize(std::max(deckUsed.size(), myDeckCodes.size()));
  for (size_t i = 0; i < myDeckCodes.size(); i++) {
    const std::string& code = myDeckCodes[i];
    const auto model = code.empty() ? nullptr : catalogue->GetCardModelWithCode(code);
    if (!model || myPlayerValues.FindCard(code)) continue;
    deckUsed[i] = model->id;
    myPlayerValues.CreateGameCard(model);
  }
}

Routine GameMaster::StartTutorialGame() {
  if (!tutorialController->readyToStart) co_await Until([this] { return tutorialController->readyToStart; });
  SetUpBotGame();
}

void GameMaster::SetUpBotGame() {
  aiOpponent.InitialiseOpponent(opponentData->deck);
  if (!roundLozenges.empty()) return Start(StartRound());  // a tutorial game brings its own
  RoundLozengeShuffler shuffler(*this, gameConfig->gameRules, gameConfig->gameType);
  if (automatedDeckProperties.arenaAlbumKeys)
    shuffler.SetAutomatedArenas(*automatedDeckProperties.arenaAlbumKeys);
  SetRounds(shuffler.SetupArenaLozengesForGame(random));
}

void GameMaster::SetUpMultiplayerGame() {
  if (!multiplayerController->InRoom()) return multiplayerController->HandleServerTimeout();
  multiplayerController->SetupPlayers();
  if (isReplaying) replayedTurns = playerData->turnData;
  if (!HasWholeOpponentDeck()) return DeclareGameVoid("unusableDeck");
  gameSetup = true;
  if (host) {
    const RoundLozengeShuffler shuffler(*this, gameConfig->gameRules, gameConfig->gameType);
    const bool isDrawn = !playerData->roundOrder.empty();  // by the operator
    roundLozenges = isDrawn ? shuffler.SetRoundsAsGuest(playerData->roundOrder)
                            : shuffler.SetupArenaLozengesForGame(random);
    multiplayerController->SetRoundOrder(RoundLozengeShuffler::RoundOrder(roundLozenges));
  }
  StartMultiplayerGame();
}

// A smaller deck would bring its best cards every turn.
bool GameMaster::HasWholeOpponentDeck() const {
  std::set<std::string_view> codes;
  for (const std::string& code : opponentData->deck)
    if (catalogue->GetCardModelWithCode(code)) codes.insert(code);
  return codes.size() >= myPlayerValues.playerCards.size();
}

bool GameMaster::StartMultiplayerGame() {
  if (gameOver) return false;
  if (!playerData->gameState.ready) multiplayerController->SetPlayerReady();
  if (!opponentData->gameState.ready) return false;
  if (!host) {
    const auto& order = opponentData->roundOrder;
    if (order.empty()) return false;
    const RoundLozengeShuffler shuffler(*this, gameConfig->gameRules, gameConfig->gameType);
    roundLozenges = shuffler.SetRoundsAsGuest(order);
  }
  if (static_cast<int>(roundLozenges.size()) != numberOfRounds) {
    DeclareGameVoid("unusableRoundOrder");
    return false;
  }
  for (const RoundLozenge& arena : roundLozenges)
    arenaKeys += arena.collectionKey.empty() ? arena.albumKey : arena.collectionKey;
  multiplayerGameStarted = true;
  SetRounds(std::move(roundLozenges));
  return true;
}

// Takes the arenas in the order in which they were chosen, which is the reverse of the order of play.
void GameMaster::SetRounds(std::vector<RoundLozenge> rounds) {
  std::ranges::reverse(rounds);
  roundLozenges = std::move(rounds);
  Start(StartRound());
}

Routine GameMaster::StartRound() {
  gameState = GameState::ROUND_TRANSITION;
  boostedAlbum = CurrentArena().albumKey;
  co_await view->StartRound(CurrentArena(), roundNumber);
  ApplyArenaBoost();
  NextTurnWithDelay(0);
}

// For both sides at once, since conditions read the bonus of cards in the hand. The view hides what is
// hidden.
void GameMaster::ApplyArenaBoost() {
  for (PlayerValues* side : SidesInOrder())
    for (GameCard& card : side->playerCards) card.ApplyArenaBoost(CurrentArena());
}

void GameMaster::Update() {
  routines.Step();
  if (gameOver) return;
  if (nextTurn && clock.time >= *nextTurn) {
    nextTurn.reset();
    DrawCards();
  }
  if (tutorialController) return;
  CheckForMultipleGames();
  CheckTurnTimer();
  if (!gameOver && multiplayerController) multiplayerController->MultiplayerUpdate();
}

void GameMaster::NextTurnWithDelay(double delay) { nextTurn = clock.time + (view->HasPauses() ? delay : 0); }

Routine GameMaster::Tutorial(void (GameTutorialController::*hook)(int, int)) {
  if (!tutorialController) co_return;
  (tutorialController->*hook)(roundNumber, turnNumber);
  if (tutorialController->waitForTutorial)
    co_await Until([this] { return !tutorialController->waitForTutorial; });
}
