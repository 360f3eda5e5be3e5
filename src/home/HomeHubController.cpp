#include "home/HomeHubController.h"

#include "account/CreateAccountPopup.h"
#include "account/CustomerManager.h"
#include "app/AppStaticData.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "app/RemoteConfigVariablesManager.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "home/HomeScreenNotification.h"
#include "matches/PracticeBattle.h"
#include "matches/ResultReports.h"
#include "matches/modes/DeckChoice.h"
#include "matches/modes/GameModeController.h"
#include "progression/season/BattlePass.h"
#include "progression/tasks/TasksManager.h"
#include "social/PlayerNonconImageLoader.h"
#include "social/alerts/AlertsManager.h"
#include "store/RedeemCodeView.h"
#include "store/adverts/IAdHandler.h"
#include "ui/images/TarvoRawImage.h"

namespace {

Registered<HomeHubController> registered;

}  // namespace

void HomeHubController::Bind(Binder& bind) {
  bind("background", background)("xpNotification", xpNotification);
  bind("nicknameLabel", nicknameLabel)("initialLabel", initialLabel)("levelLabel", levelLabel);
  bind("rankLabel", rankLabel)("xpLabel", xpLabel)("xpFill", xpFill);
  bind("coinsLabel", coinsLabel)("gemsLabel", gemsLabel)("tokensLabel", tokensLabel);
  bind("guestCard", guestCard)("guestWarning", guestWarning)("signOutLabel", signOutLabel);
  bind.Action("MatchPressed", [](Object&) { GameModeController::Open(GameModeController::LastMode()); });
  bind.Action("PracticePressed", [](Object&) { PracticeBattle::Begin(); });
  bind.Action("NicknamePressed", &HomeHubController::NicknamePressed);
  bind.Action("CreateAccountPressed", &HomeHubController::CreateAccountPressed);
  bind.Action("SettingsPressed", &HomeHubController::SettingsPressed);
  bind.Action("CollectionPressed", &HomeHubController::CollectionPressed);
  bind.Action("DecksPressed", &HomeHubController::DecksPressed);
  bind.Action("LeaderboardsPressed", [this](Object&) { world().scenes.Load("LeaderboardsScene"); });
  bind.Action("LeaguesPressed", [](Object&) { GameModeController::Open(GameStaticData::GameType::LEAGUE); });
  bind.Action("EventsPressed", [this](Object&) { world().scenes.Load("EventsScene"); });
  bind.Action("FriendsPressed", [this](Object&) { world().scenes.Load("FriendsScene"); });
  bind.Action("SignOutPressed", &HomeHubController::SignOutPressed);
}

void HomeHubController::Start() {
  Customer* customer = Customer::Instance();
  GameStaticData::ClearData();
  AppStaticData::Get().appLoaded = AppStaticData::Get().homeScreenVisited = true;
  CustomerManager* manager = CustomerManager::Instance();
  customer->nicknameChanged.Add(this, &HomeHubController::ShowPlayer);
  customer->currencyUpdated.Add(this, &HomeHubController::ShowBalances);
  manager->CustomerUpdatedDelegate.Add(this, &HomeHubController::ShowPlayer);
  LocalisationManager::Get().languageChanged.Add(this, &HomeHubController::ShowPlayer);
  LocalisationManager::Get().languageChanged.Add(this, &HomeHubController::ShowBalances);
  PlayerNonconImageLoader::LoadBackgroundImage(*background);
  if (!customer->deck || customer->deck->key.empty()) DeckChoice::GiveFirstDeck();
  ShowPlayer();
  ShowBalances();
  manager->UpdateCustomerCurrency();
  if (RemoteConfigVariablesManager::GetBoolVariable("battlePassEnabled")) Send<BattlePassStatusRequest>();
  manager->HandleEnterReferralCodeStatus();
  manager->SetOnlineStatus(OnlineStatus::Online);
  customer->Get<ResultReports>().SendKept();
  customer->Get<TasksManager>().SendKept();
  customer->Get<AlertsManager>().HandleUpdatedTasks();
  if (std::exchange(AppStaticData::Get().showInterstitial, false)) IAdHandler::Current().ShowInterstitialAd();
  if (const std::string code = std::exchange(AppStaticData::Get().promoCode, {}); !code.empty())
    RedeemCodeView::Open(code);
}

void HomeHubController::ShowPlayer() {
  const Customer* customer = Customer::Instance();
  if (!customer) return;
  const CustProfile& profile = customer->custProfile;
  nicknameLabel->SetText(customer->ShownNickname());
  initialLabel->SetText(ToUpper(Utf16Substring(customer->ShownNickname(), 0, 1)));
  levelLabel->SetText(std::to_string(profile.level));
  customer->leveledUp ? xpNotification->ActivateEffect() : xpNotification->DeactivateEffect();
  rankLabel->SetText(Localised::Of(profile.rank));
  xpLabel->SetText(fmt::format("{} / {} XP", profile.xp, profile.xpThreshold));
  xpFill->SetActive(profile.xpp > 0);
  xpFill->rect.SetAnchors({0, 0}, {std::clamp(static_cast<float>(profile.xpp) / 100, 0.04f, 1.0f), 1});
  guestCard->SetActive(CustomerManager::Instance()->IsGuest());
}

void HomeHubController::ShowBalances() {
  const Customer* customer = Customer::Instance();
  if (!customer) return;
  coinsLabel->SetText(Numbers::Grouped(customer->coinCount));
  gemsLabel->SetText(Numbers::Grouped(customer->gemCount));
  tokensLabel->SetText(fmt::format("{}/{}", customer->tradeTokens, customer->tradeTokensMax));
}

void HomeHubController::NicknamePressed() { Templates::Create("Profile/ProfileNicknamePopup", object()); }

void HomeHubController::CreateAccountPressed() {
  auto& popup = Templates::Create<CreateAccountPopup>("CreateAccountPopup", object());
  popup.titleLabel->SetText(Localised::Of("Keep your cards safe"));
  popup.block = [self = Ref(*this)] {
    if (self) self->ShowPlayer();
  };
}

void HomeHubController::SettingsPressed() { Templates::Create("SettingsScreenController", object()); }

void HomeHubController::CollectionPressed() { world().scenes.Load("CollectionScene"); }
void HomeHubController::DecksPressed() {
  GameStaticData::gameConfig = nullptr;  // no match is waiting for a deck
  world().scenes.Load("DecksScene");
}

void HomeHubController::SignOutPressed() {
  if (!CustomerManager::Instance()->IsGuest() || warned) return CustomerManager::Instance()->ClearForLogout();
  warned = true;
  guestWarning->SetActive(true);
  signOutLabel->SetText(Localised::Of("Sign out anyway"));
}
