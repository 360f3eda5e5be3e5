#include "onboarding/GameIntroController.h"

#include <algorithm>
#include <array>

#include "account/CustomerManager.h"
#include "account/PrefsHelper.h"
#include "app/AnalyticsManager.h"
#include "app/RemoteConfigVariablesManager.h"
#include "battle/engine/records/GameStaticData.h"
#include "cards/decks/DeckFirebaseManager.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/core/Binder.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"
#include "links/DynamicLinkHandler.h"
#include "onboarding/FirstRun.h"
#include "onboarding/tutorials/OnboardingTutorialPopup.h"
#include "services/Services.h"
#include "services/UniqueId.h"
#include "ui/audio/MusicManager.h"
#include "ui/overlay/LoadingView.h"

namespace {

Registered<GameIntroController> registered;

// Positions on the road are places in this list; its end is home.
constexpr std::array road = {"IntroScene",      "OnboardingGame1",   "OnboardingGame2", "OnboardingGame3",
                             "OnboardingGame4", "StarterPackChoice", "OnboardingGame5"};
constexpr int firstGame = 1, fourthGame = 4, packChoice = 5, deckGame = 6, home = road.size();
constexpr int lastGame = 5;  // played with the new deck

int Position() { return Customer::Instance() ? FirstRun::Get().position.value_or(home) : home; }

// After three games the pack, and the road ends with it. The last game is played once the player wants a
// match.
bool IsShort() { return RemoteConfigVariablesManager::GetBoolVariable("tutorial3StarterPack"); }

// Never back: an answer that comes late, or a game that is played once more, changes nothing.
void GoOnTo(int position) {
  if (position <= Position()) return;
  const bool wasDue = GameIntroController::IsDue();
  FirstRun::Get().SetPosition(position);
  if (!wasDue || GameIntroController::IsDue()) return;
  PrefsHelper::SetOnboardingComplete();
  OnboardingTutorialPopup::OfferAll();
}

void PrepareMatch(const Customer& player) {
  Preferences& preferences = Services::Current().preferences;
  for (const char* tutorials : {"_show_card_tutorials_2", "_show_deck_building_tutorials"})
    preferences.SetInt(player.custId + tutorials, 1);
  MusicManager::Instance()->FadeToPause();

  const auto config = std::make_shared<GameConfig>();
  config->gameID = UniqueId();
  config->gameType = GameStaticData::GameType::TUTORIAL;
  config->host = config->isBotGame = true;
  GameStaticData::gameConfig = config;
  GameStaticData::gameOutcome = nullptr;

  const auto bot = std::make_shared<PlayerData>();
  bot->isBot = true;
  bot->nickname = "Wombat";
  bot->custId = "0";
  bot->botAvatar = fmt::format("av_{:02}", Chance().Int(1, 56));
  GameStaticData::opponentData = bot;

  GameStaticData::playerData = std::make_shared<PlayerData>();
  if (player.deck) GameStaticData::playerData->deck = player.deck->DeckCodes();
}

void LoadGame(int game) { World::Current().scenes.Load(fmt::format("OnboardingGame{}", game)); }

// A player whose deck is gone gets one of the cards that there are.
Routine PlayWithDeck(Ref<Customer> player) {
  const LoadingView loading;
  const Answer<LoadedDecks> decks;
  DeckFirebaseManager::FetchFirebaseDecks(decks);
  co_await loading.For(decks);
  if (!player) co_return;
  if (!player->deck) {
    std::vector<int> cards = CardSummaryManager::Instance()->GetOwnedCMIDs();
    const auto size = static_cast<size_t>(RWDeck::DeckSize());
    if (cards.size() < size) co_return World::Current().scenes.Load(road[packChoice]);  // gives the same pack
    cards.resize(size);
    if (!decks.Ready() || decks.Value().failed) {
      player->deck.emplace().cards = std::move(cards);  // there may be others, so this one isn't kept
    } else {
      DeckFirebaseManager::SetInitialDeck(std::move(cards));
    }
  }
  PrepareMatch(*player);  // last: the player may have accepted another one meanwhile
  LoadGame(lastGame);
}

}  // namespace

void GameIntroController::Bind(Binder& bind) {
  bind.Action("GoBackToLogin", [](Object&) { CustomerManager::Instance()->SwitchAccount(); });
}

bool GameIntroController::IsDue() { return Position() < (IsShort() ? deckGame : home); }

bool GameIntroController::IsTaught() { return FirstRun::Get().position == home; }

bool GameIntroController::TeachesFirst() {
  const bool teaches = Customer::Instance()->gamesPlayed == 0;
  if (teaches) SetupNextGame();
  return teaches;
}

void GameIntroController::LoadNextScene() {
  const int position = Position();
  if (!IsDue()) return DynamicLinkHandler::Get().OpenFirstScene();
  if (position == 0 || position == packChoice)
    return World::Current().scenes.Load(road[static_cast<size_t>(position)]);
  SetupNextGame();
}

void GameIntroController::SetupNextGame() {
  Customer* player = Customer::Instance();
  const int position = Position();
  const int game = position >= deckGame ? lastGame : std::clamp(position, firstGame, fourthGame);
  if (game == lastGame && !player->deck) {
    World::Current().routines.Start(PlayWithDeck(player));
  } else {
    PrepareMatch(*player);
    LoadGame(game);
  }
}

void GameIntroController::GameWon(int game) {
  if (game < lastGame) return GoOnTo(game == 3 && IsShort() ? packChoice : game + 1);
  int& played = Customer::Instance()->gamesPlayed;
  played = std::max(played, 1);  // also when it was skipped
  FirstRun::Get().position ? GoOnTo(home) : FirstRun::Get().SetPosition(home);
}

void GameIntroController::StarterPackSeen() { GoOnTo(deckGame); }

void GameIntroController::LoadTutorial() {
  if (Position() == 0)
    AnalyticsManager::SendGenericAnalyticsEvent("onboarding_step",
                                                {{"step_name", "introAnimEnd"}, {"option", "anim"}});
  GoOnTo(firstGame);
  LoadNextScene();
}
