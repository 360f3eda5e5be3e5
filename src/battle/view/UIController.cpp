#include "battle/view/UIController.h"

#include "account/CustomerManager.h"
#include "account/DeviceOptions.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "battle/engine/live/MultiplayerController.h"
#include "battle/engine/match/PlayerMatchServices.h"
#include "battle/view/CardZoomManager.h"
#include "battle/view/CheatMenuView.h"
#include "battle/view/ComboView.h"
#include "battle/view/EndTurnButtonTweenController.h"
#include "battle/view/GameHistoryScroller.h"
#include "battle/view/IntroTransitionController.h"
#include "battle/view/RoundShieldTweens.h"
#include "battle/view/TugOfWar.h"
#include "battle/view/audio/DynamicAudioMixer.h"
#include "battle/view/effects/ArenaDressing.h"
#include "battle/view/effects/CameraShakeEffect.h"
#include "battle/view/effects/GameAgentOriginView.h"
#include "battle/view/taunts/TauntsPopupController.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Templates.h"
#include "matches/PracticeBattle.h"
#include "services/Services.h"
#include "social/avatars/AvatarHelper.h"
#include "social/profiles/AvatarProfileController.h"
#include "ui/effects/JumpingLetters.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/popups/BasicPopupController.h"

namespace {
Registered<UIController> registered;
}

UIController::UIController() = default;
UIController::~UIController() = default;

void UIController::Bind(Binder& bind) {
  bind("playerSide", playerSide)("opponentSide", opponentSide)("cards", cards)("tugOfWar", tugOfWar);
  bind("arenaDressing", arenaDressing)("roundToken", tokens)("introTransition", introTransition)(
      "targetingLines", targetingLines)("tauntsPopup", tauntsPopupController)("roundShield", roundShield)(
      "cameraShake", cameraShakeComponent);
  bind("cardZoomManager", cardZoomManager)("gameHistory", gameHistoryScroller)("combo", comboView);
  bind("sideEffects", sideEffects)("sideEffectsPanel", sideEffectsPanel)("besideEffects", besideEffects);
  bind("settingsPanel", settingsPanel)("targetingLineOption", targetingLineOption);
  bind("resultPanel", resultPanel)("resultLabel", resultLabel)("quitText", quitText)("batterySaver",
                                                                                     batterySaverOptions);
  bind("reasonLabel", reasonLabel)("waitingForOpponent", waitingForOpponentObject)("waitingText",
                                                                                   waitingText);
  bind("endTurnButton", endTurnButtonTweens)("statusBar", statusBar)("statusLabel", statusLabel);
  bind("applyingAbilities", applyingAbilitiesPopup)("applyingArenaAbilities", applyingArenaAbilitiesPopup);
  BindActions(bind);
}

void UIController::BindActions(Binder& bind) {
  using enum AbilityEffectEnum;
  bind.Action("PlayPressed", [this](Object&) { gameMaster->PlayCards(); });
  bind.Action("AvatarPressed", [this](Object&) { tauntsPopupController->LoadTauntsPopup(); });
  bind.Action("OpenOpponent", [this](Object&) {
    const AvatarHelper& avatar = *opponentSide->avatar->GetInChildren<AvatarHelper>();
    AvatarProfileController::LoadCustomerSummary(avatar.Player(), avatar.object());
  });
  bind.Action("MuteTauntsButtonPressed", &UIController::MuteTauntsButtonPressed);
  bind.Action("LeavePressed", &UIController::LeavePressed);
  bind.Action("HomePressed", &UIController::HomePressed);
  bind.Action("ToggleHistorySlider", &UIController::ToggleHistorySlider);
  bind.Action("ToggleSettings", [this](Object&) { settingsPanel->SetActive(!settingsPanel->ActiveSelf()); });
  bind.Action("SettingsChanged", std::function([](Object&) { DeviceOptions::Apply(); }));
  bind.Action("DismissAbilityViews", &UIController::DismissAbilityViews);
  bind.Action("TogglePlayerPowerAbilitiesView",
              [this](Object&) { ToggleEffects(gameMaster->myPlayerValues, POWER, POWER_TURN); });
  bind.Action("TogglePlayerEnergyAbilitiesView",
              [this](Object&) { ToggleEffects(gameMaster->myPlayerValues, ENERGY, ENERGY_TURN); });
  bind.Action("ToggleOpponentPowerAbilitiesView",
              [this](Object&) { ToggleEffects(gameMaster->opponentPlayerValues, POWER, POWER_TURN); });
  bind.Action("ToggleOpponentEnergyAbilitiesView",
              [this](Object&) { ToggleEffects(gameMaster->opponentPlayerValues, ENERGY, ENERGY_TURN); });
  bind.Action("RoundTokenPressed", [](Object& sender) { sender.Get<RoundLozengeView>()->ToggleInfo(); });
}

void UIController::Start() {
  if (!GameStaticData::gameConfig) PracticeBattle::Prepare();
  AppStaticData::Get().disabledTaunts = false;
  SetUpSettings(*GameStaticData::gameConfig);
  music = &object().GetOrAdd<DynamicAudioMixer>();
  services = std::make_unique<PlayerMatchServices>();
  gameMaster = std::make_unique<GameMaster>(*this, catalogue, *services, world().clock);
  cards->Play(*gameMaster, *playerSide, *opponentSide);
  cards->cardTapped.Add(this, [this](const GameCard& card) {
    DismissAbilityViews();
    cardZoomManager->StoreAllStatsAndDisplayCard(card);
  });
  cards->cardsMove.Add(this, [this] {
    targetingLines->TryClearAllSimpleTargetingBeams();
    DismissAbilityViews();
  });
  tauntsPopupController->chosen.Add(this, &UIController::ShowMyTaunt);
  world().Get<Screen>().pressed.Add(this, [this](const Pointer& pointer) {
    for (const auto& token : tokens)
      if (!pointer.pressed || !pointer.pressed->IsInside(token->object())) token->HideInfo();
    hurries = !pointer.pressed || !pointer.pressed->GetInParent<ClickHandler>();
  });
  cards->refused.Add(this, &UIController::SetStatusLabel);
  gameHistoryScroller->cardPressed.Add(
      this, [this](const GameCard& card) { cardZoomManager->StoreAllStatsAndDisplayCard(card); });
  PlayerData& me = *GameStaticData::playerData;
  if (me.rank.empty()) me.rank = Customer::Instance()->custProfile.rank;
  const std::string nickname = Customer::Instance()->ShownNickname();
  playerSide->ShowPlayer(nickname, me);
  opponentSide->ShowPlayer(GameStaticData::opponentData->nickname, *GameStaticData::opponentData);
  gameHistoryScroller->ShowPlayer(nickname, me);
  gameHistoryScroller->ShowOpponent(*GameStaticData::opponentData);
  if (!GameStaticData::gameConfig->isBotGame) LinkToOpponent();
  if (auto* tutorial = object().GetInParent<GameTutorialController>()) {
    gameMaster->tutorialController = tutorial;
    tutorial->SetUpMatch(*gameMaster);
  }
  gameMaster->SetupGame();
  if (InGameCheatMenu::isOffered || AppStaticData::Get().environment == "staging")
    Templates::Create<CheatMenuView>("Battle/CheatMenu", *settingsPanel).Offer(*gameMaster);
}

void UIController::SetUpSettings(const GameConfig& config) {
  Preferences& preferences = Services::Current().preferences;
  preferences.SetInt("effectsEnabled", 1);  // each battle begins with them
  Customer::Instance()->comboAnimsEnabled = true;
  Customer::Instance()->screenShakeEnabled = false;
  DeviceOptions::Apply();
  targetingLineOption->SetActive(preferences.GetInt("isOlderiOSRenderingMode") != 1);
  batterySaverOptions->SetActive(RemoteConfigVariablesManager::GetBoolVariable("fpsOptionsEnabled"));
  const bool isLeague = config.gameType == GameStaticData::GameType::LEAGUE;
  quitText->object().SetActive(!isLeague || !config.isPracticeGame);
  quitText->SetText(
      Localised::Of(isLeague ? "IF YOU CONCEDE YOU WILL LOSE TRO" : "IF YOU CONCEDE YOU WILL NOT GAIN"));
}

void UIController::LinkToOpponent() {
  link = std::make_unique<MultiplayerController>(*gameMaster, *Services::Current().rooms, world().clock);
  gameMaster->multiplayerController = link.get();
  world().paused.Add(link.get(), &MultiplayerController::Pause);
  opponentSide->avatar->Child("speechBubble")->SetActive(true);  // pressed, it silences a live opponent
}

void UIController::Update() {
  using GameState = MatchState::GameState;
  if (!gameMaster) return;
  gameMaster->Update();
  cards->ShowPlayableCards();
  gameMaster->DragEnabled() && gameMaster->allowPlay ? endTurnButtonTweens->PlayGoBackUpTween()
                                                     : endTurnButtonTweens->PlayPressDownTween();
  const bool applying =
      gameMaster->gameState == GameState::ON_DRAW_ABILITIES && !applyingArenaAbilitiesPopup->ActiveSelf();
  if (applying != applyingAbilitiesPopup->ActiveSelf()) applyingAbilitiesPopup->SetActive(applying);
  KeepPace();
}

void UIController::OnDisable() { world().clock.scale = 1; }

// After a touch beside the cards their counting passes in a hurry, until there is something to do or to read.
// Each device of a live match counts for itself, and they meet again when the next turn begins. The way back
// into its room takes the time that it takes.
void UIController::KeepPace() {
  using enum MatchState::GameState;
  constexpr double hurry = 3;
  const auto* tutorial = gameMaster->tutorialController;
  hurries &= !gameMaster->gameOver && (!link || link->InRoom()) &&
             IsOneOf(gameMaster->gameState, ROUND_TRANSITION, RESOLVING_CARDS, RECYCLING_CARDS);
  world().clock.scale = hurries && !(tutorial && tutorial->waitForTutorial) ? hurry : 1;
}

void UIController::SetStatusLabel(const std::string& text) { ShowStatus(text, 1); }

void UIController::ShowStatus(const std::string& text, double seconds) {
  statusLabel->SetText(text);
  auto& group = statusBar->GetOrAdd<CanvasGroup>();
  KillTweens(group);
  group.opacity = 1;
  TweenTo(group, Property::Opacity, 0, 1).Delay(seconds);
}

// A second press closes the list that the first one has opened.
void UIController::ToggleEffects(const PlayerValues& side, AbilityEffectEnum now, AbilityEffectEnum perTurn) {
  const std::pair pressed(&side, now);
  const bool wasOpen = sideEffectsPanel->ActiveSelf() && shownEffects == pressed;
  DismissAbilityViews();
  if (wasOpen) return;
  std::vector<const AbilityEffect*> effects;
  for (const AbilityEffect& effect : side.playerAbilityEffects)
    if (effect.Kind() == now || effect.Kind() == perTurn) effects.push_back(&effect);
  if (effects.empty()) return SetStatusLabel(Localised::Of("No Active Effects"));
  shownEffects = pressed;
  sideEffectsPanel->SetActive(true);
  besideEffects->SetActive(true);
  sideEffects->LoadPlayerData(effects);
}

void UIController::DismissAbilityViews() {
  sideEffectsPanel->SetActive(false);
  besideEffects->SetActive(false);
}

// The match is over, whatever was open or under way.
void UIController::ClearTheWay() {
  DismissAbilityViews();
  for (auto* popup : world().FindAll<BasicPopupController>())
    if (!popup->outlivesScreen) popup->Close();  // questions
  introTransition->HideBanner();
  if (cardZoomManager->IsOpen()) cardZoomManager->ExitCardZoomButtonPressed();
  if (gameHistoryScroller->IsOpen()) gameHistoryScroller->CloseAtOnce();
  for (Object* part : {&*settingsPanel, &*waitingForOpponentObject, &*applyingArenaAbilitiesPopup,
                       &roundShield->object(), &comboView->object(), &tauntsPopupController->object()})
    part->SetActive(false);
}

// Also above the end screen.
void UIController::ToggleHistorySlider() {
  gameHistoryScroller->object().SetAsLastSibling();
  cardZoomManager->object().SetAsLastSibling();
  gameHistoryScroller->SlideView();
}

void UIController::LeavePressed() {
  settingsPanel->SetActive(false);
  gameMaster->LeaveGameButtonPressed();
}

void UIController::HomePressed() {
  music->ResetMusicEffects();
  // Another device of the player may be in a match by now.
  if (services->ActiveGame() == gameMaster->gameID) CustomerManager::Instance()->SetGameInactive();
  Services::Current().rooms->LeaveRoom();
  GameStaticData::ClearData();
  HomeScreenSceneLoader::LoadHomeScreen();
}
