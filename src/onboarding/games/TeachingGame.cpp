#include "onboarding/games/TeachingGame.h"

#include "account/CustomerManager.h"
#include "account/SignOut.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "battle/engine/live/RoundLozengeShuffler.h"
#include "battle/view/audio/DynamicAudioMixer.h"
#include "cards/db/DatabaseManager.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Tweens.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Templates.h"
#include "matches/PracticeBattle.h"
#include "onboarding/GameIntroController.h"
#include "services/Services.h"
#include "ui/overlay/LoadingView.h"

namespace {
Registered<TeachingGame> registered;
bool IsHeld(const Object* card) { return card->Get<Draggable>()->dragBegan; }
}  // namespace

TeachingGame::TeachingGame() { readyToStart = false; }

void TeachingGame::Bind(Binder& bind) {
  bind("hint", hint)("blueprints", blueprints)("rewardObject", rewardObject)("wonCards", wonCards);
  bind("tutorialLostPopup", tutorialLostPopup)("skipButton", skipButton);
  bind("logoutButton", logoutButton)("debugSkipButton", debugSkipButton);
  bind.Value("game", gameNumber).Value("finalGame", finalGame);
  bind.Action("StartPressed", [this](Object&) { SetReadyToStart(true); });
  bind.Action("GoToNextGame", &TeachingGame::GoToNextGame);
  bind.Action("TutorialRetry", &TeachingGame::TutorialRetry);
  bind.Action("TutorialSkip", &TeachingGame::TutorialSkip);
  bind.Action("GoBackToLogin", [this](Object&) {
    const bool hasCards = gameNumber > 1;  // each game that was won has brought some
    hasCards ? SignOut::Ask(&CustomerManager::SwitchAccount) : CustomerManager::Instance()->SwitchAccount();
  });
}

// --- The match ---

void TeachingGame::Awake() {
  for (const auto& child : object().Children())
    if (child->name == "step") tutorialPrefabs.emplace_back(*child);
}

void TeachingGame::Start() {
  Report("tutorial_game_step");
  if (Customer* player = Customer::Instance()) {
    player->custProfile.botDifficulty = 0.4f;
    CustomerManager::Instance()->UpdateBotDifficulty(true);
  }
  logoutButton->SetActive(CustomerManager::Instance()->IsGuest());
  debugSkipButton->SetActive(AppStaticData::Get().environment == "staging");
  skipButton->SetActive(finalGame);
  world().Get<Screen>().pressed.Add(this, [this](const Pointer&) { idleSince = world().clock.time; });
  LoadPlan();
}

// Asked again until it comes: the player sees the start button meanwhile.
void TeachingGame::LoadPlan() {
  constexpr double pause = 2;
  const std::string path = fmt::format("tutorial_decks/games/{}", gameNumber - 1);
  Services::Current().database.Reference(path).Read([this, alive = Ref(*this)](const DataSnapshot& table) {
    if (!alive) return;
    try {
      if (!table.Exists()) throw DataError(table.error);
      plan = FromJson<TeachingMatch>(table.value);
      BeginBattle();
    } catch (const DataError& error) {
      LogWarning("The table of the teaching games can't be read: {}", error.what());
      After(pause, [this] { LoadPlan(); });
    }
  });
}

// In the ordinary battle's layout, with what this game doesn't need switched off.
void TeachingGame::BeginBattle() {
  // An invitation was accepted in the last moment: this one begins when nothing comes of it.
  if (GameStaticData::gameConfig && !GameStaticData::opponentData) {
    After(1, [this] { BeginBattle(); });
    return;
  }
  if (!GameStaticData::gameConfig) PracticeBattle::Prepare();  // opened by itself
  GameConfig& config = *GameStaticData::gameConfig;
  config.gameType = GameStaticData::GameType::TUTORIAL;
  config.isPracticeGame = false;
  config.gameRules.startingEnergy = plan.startingEnergy;
  config.gameRules.numberOfRounds = plan.numberOfRounds;
  config.gameRules.turnDuration = -1;
  GameStaticData::opponentData->deck = plan.opponentDeck;

  Object& screen = object().AddSleepingChild("battle");
  Templates::BuildScene("GameScene", screen);
  screen.SetAsFirstSibling();
  battle = screen.GetInChildren<UIController>();
  if (!finalGame) SwitchOff({"historyButton", "settingsButton", "resetHandSizeButton", "tauntSign"});
  screen.Wake();
}

void TeachingGame::SetUpMatch(GameMaster& match) {
  gameMaster = &match;
  match.myDeckCodes = plan.deck;
  for (size_t step = 0; step < plan.opponentCards.size(); step++)
    match.aiOpponent.cardsToPlayForTurn[static_cast<int>(step)] = plan.opponentCards[step];
  for (const std::string& album : plan.arenas)
    match.roundLozenges.push_back({.albumKey = album, .albumBoost = RoundLozengeShuffler::ALBUM_BOOST});
  SetUpTable();
}

void TeachingGame::SetReadyToStart(bool ready) {
  Report("tutorial_game_play");
  readyToStart = ready;
  StartRoutine(DisableBlueprints());
}

Routine TeachingGame::DisableBlueprints() {
  auto& group = blueprints->GetOrAdd<CanvasGroup>();
  group.takesInput = false;
  if (!battle) co_await WaitForBattle();
  if (!battle) {
    readyToStart = false;
    group.takesInput = true;
    co_return;
  }
  group.blocksTouches = false;
  TweenTo(group, Property::Opacity, 0, 0.5);
  co_await Seconds(2);
  blueprints->SetActive(false);
}

Routine TeachingGame::WaitForBattle() {
  const LoadingView loading;  // from which the player may go back to the start button
  co_await Until([&] { return battle || loading.IsLeft(); });
}

// --- Turns ---

std::vector<std::string> TeachingGame::NamedCards(int round, int turn) const {
  const auto step = static_cast<size_t>(turn + round * turnsPerRound);
  std::vector<std::string> codes;
  if (step >= plan.cardsToPlayForTurn.size()) return codes;
  for (const auto part : std::views::split(plan.cardsToPlayForTurn[step], ',')) {
    const auto place = ToNumber<size_t>({part.begin(), part.end()});
    if (place && *place < plan.deck.size()) codes.push_back(plan.deck[*place]);
  }
  return codes;
}

void TeachingGame::SetTouchable(const GameCard& card, bool touchable) const {
  GameCardManagerView* view = battle->cards->ViewOf(card);
  if (!view) return;
  view->object().Get<Draggable>()->SetEnabled(touchable);
  view->forceBlackout = !touchable && card.position == CardPosition::IN_HAND;
}

bool TeachingGame::CanTouch(const GameCard& card) const {
  const GameCardManagerView* view = battle->cards->ViewOf(card);
  return view && view->object().Get<Draggable>()->Enabled();
}

void TeachingGame::StartOfTurn(int round, int turn) {
  const Json step = StepOf(round, turn);
  Report("tutorial_game_step", step);
  AnalyticsManager::SendGenericAnalyticsEvent(
      fmt::format("tutorial_game_step_{}_{}", gameNumber, turn + round * turnsPerRound));
  OpenHand(round, turn, true);
  idleSince = world().clock.time;
}

void TeachingGame::OpenHand(int round, int turn, bool hasRoom) const {
  const auto place = static_cast<size_t>(turn + round * turnsPerRound);
  const bool skip = place < plan.cardsToPlayForTurn.size() && plan.cardsToPlayForTurn[place] == "skip";
  const std::vector<std::string> named = NamedCards(round, turn);
  const auto isOpen = [&](const GameCard& card) {
    return hasRoom && !skip && (named.empty() || std::ranges::count(named, card.cardModel->code) > 0);
  };
  for (const GameCard* card : gameMaster->myPlayerValues.CardsInHand()) SetTouchable(*card, isOpen(*card));
}

// A card that the step names stays where it was put.
void TeachingGame::CardsPlayed(int round, int turn, const GameCards& cardsInPlay) {
  Json details = StepOf(round, turn);
  details["count"] = cardsInPlay.size();
  Report("tutorial_game_card_dragged", std::move(details));
  const std::vector<std::string> named = NamedCards(round, turn);
  for (const GameCard* card : cardsInPlay)
    SetTouchable(*card, std::ranges::count(named, card->cardModel->code) == 0);
}

void TeachingGame::CardsResolving(int round, int turn) {
  Report("tutorial_game_end_turn", StepOf(round, turn));
}
void TeachingGame::EndOfTurn(int round, int turn) {
  Report("tutorial_game_end_compare", StepOf(round, turn));
}
void TeachingGame::EndRecycleCards(int round, int turn) {
  Report("tutorial_game_cards_recycled", StepOf(round, turn));
}

// Whoever can do nothing more may end the turn, whatever the step asks for. Whoever does nothing is shown the
// way.
void TeachingGame::Update() {
  constexpr double patience = 3;
  const bool isPlaying = gameMaster && gameMaster->DragEnabled();
  if (isPlaying && !gameMaster->allowPlay) gameMaster->allowPlay = OpenCards().empty();
  hint->SetActive(isPlaying && !finalGame && !IsAnyStepShown() && world().clock.time - idleSince > patience);
}

// --- Steps ---

void TeachingGame::Show(size_t step) { tutorialPrefabs.at(step)->SetActive(true); }
void TeachingGame::Hide(size_t step) { tutorialPrefabs.at(step)->SetActive(false); }

bool TeachingGame::IsAnyStepShown() const {
  return std::ranges::any_of(tutorialPrefabs, [](const Ref<Object>& step) { return step->ActiveSelf(); });
}

Routine TeachingGame::WhenRead(double seconds, std::function<void()> call) {
  constexpr double least = 0.8;
  const double since = world().clock.time;
  co_await Until([=, this] { return idleSince > since + least; }, seconds);
  call();
}

void TeachingGame::HoldFor(double seconds) {
  waitForTutorial = true;
  StartRoutine(WhenRead(seconds, [this] { waitForTutorial = false; }));
}

void TeachingGame::EndTurnSoon(double seconds) {
  StartRoutine(WhenRead(seconds, [this] { gameMaster->PlayCards(); }));
}

void TeachingGame::SwitchOff(std::initializer_list<const char*> parts) const {
  for (const char* part : parts) battle->object().Find(part)->SetActive(false);
}

void TeachingGame::ShowOuterSlots(bool shown) const {
  for (const Ref<SideView>& side : {battle->playerSide, battle->opponentSide})
    for (const size_t outer : {0, 2}) side->playSlots[outer]->SetActive(shown);
  Layout::RebuildNow(battle->object());
}

GameCardManagerView* TeachingGame::ViewOf(std::string_view code) const {
  const GameCard* card = gameMaster->myPlayerValues.FindCard(code);
  return card ? battle->cards->ViewOf(*card) : nullptr;
}

std::vector<Object*> TeachingGame::OpenCards() const {
  std::vector<Object*> open;
  for (const GameCard* card : gameMaster->myPlayerValues.CardsInHand())
    if (CanTouch(*card) && gameMaster->IsCardPlayable(*card))
      open.push_back(&battle->cards->ViewOf(*card)->object());
  std::ranges::stable_partition(open, IsHeld);
  return open;
}

bool TeachingGame::MayTakeAt(Vec2 place) const {
  return gameMaster && gameMaster->DragEnabled() && std::ranges::any_of(OpenCards(), [&](const Object* card) {
           return card->rect.WorldRect().Contains(place);
         });
}

Object* TeachingGame::NextTouch() const {
  if (!gameMaster || !gameMaster->DragEnabled()) return nullptr;
  Object* button = battle->object().Find("endTurnButton");
  const bool mayEnd = gameMaster->allowPlay && button->ActiveSelf();
  const std::vector<Object*> cards = OpenCards();
  const bool isPlaced = !gameMaster->myPlayerValues.CardsInPlay().empty();
  if (!cards.empty() && (IsHeld(cards.front()) || !mayEnd || !isPlaced)) return cards.front();
  return mayEnd ? button : nullptr;
}

Object* TeachingGame::SlotFor(const Object& card) const {
  if (!card.Get<GameCardManagerView>()) return nullptr;
  for (const size_t slot : {1, 0, 2}) {
    const Ref<Object>& place = battle->playerSide->playSlots[slot];
    const auto isHere = [&](const GameCard* other) { return static_cast<size_t>(other->inPlaySlot) == slot; };
    if (place->ActiveSelf() && std::ranges::none_of(gameMaster->myPlayerValues.CardsInPlay(), isHere))
      return place;
  }
  return nullptr;
}

Object* TeachingGame::PartOf(const std::string& path) const {
  Object* part = &object();
  for (const auto name : std::views::split(path, '/'))
    if (part) part = part->Find(std::string_view(name.begin(), name.end()));
  return part;
}

std::string TeachingGame::CurrentAlbum() const {
  return gameMaster && !gameMaster->roundLozenges.empty() ? gameMaster->CurrentArena().albumKey : "SEA";
}

// --- The end ---

void TeachingGame::GameWon() {
  Report("tutorial_game_complete");
  // The last one has an end screen, with music of its own.
  if (!finalGame) object().GetInChildren<DynamicAudioMixer>()->PlayOutroTrackWithDelay(2);
  GameIntroController::GameWon(gameNumber);
  for (const Ref<Object>& step : tutorialPrefabs) step->SetActive(false);
  rewardObject->SetActive(!finalGame);
  ShowWonCards();
}

void TeachingGame::ShowWonCards() const {
  double delay = 0.4;
  for (const std::string& code : plan.won) {
    auto& card = Templates::Create<CardManagerView>("Tutorial/WonCard", *wonCards);
    card.LoadCardModel(DatabaseManager::GetCardModelWithCode(code));
    card.object().rect.SetScale(0);
    TweenTo(card.object(), Property::Scale, 1, 0.35).Ease(Easing::OutBack).Delay(delay);
    delay += 0.2;
  }
}

void TeachingGame::GameLost() { tutorialLostPopup->SetActive(true); }

void TeachingGame::GoToNextGame() {
  object().GetOrAdd<CanvasGroup>().takesInput = false;  // once is enough
  object().GetInChildren<DynamicAudioMixer>()->ResetMusicEffects();
  GameStaticData::ClearData();
  GameIntroController::LoadNextScene();
}

void TeachingGame::TutorialRetry() { world().scenes.Load(world().scenes.Active()); }

// The road leads on as after a victory, but nobody has won.
void TeachingGame::TutorialSkip() {
  GameWon();
  GoToNextGame();
}

void TeachingGame::Report(const std::string& event, Json details) const {
  details["game_number"] = gameNumber;
  AnalyticsManager::SendGenericAnalyticsEvent(event, std::move(details));
}
