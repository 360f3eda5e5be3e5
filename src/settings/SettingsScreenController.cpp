#include "settings/SettingsScreenController.h"
#include "account/DeviceOptions.h"

#include "account/CreateAccountPopup.h"
#include "account/CustomerManager.h"
#include "account/SignOut.h"
#include "app/AppStaticData.h"
#include "app/LocalisationManager.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "services/Services.h"
#include "settings/LanguagePopup.h"
#include "store/RedeemCodeView.h"
#include "store/adverts/AdConsent.h"
#include "store/history/PurchaseHistoryView.h"
#include "ui/navigation/GenericCameraController.h"
#include "ui/navigation/GenericNavBarController.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/widgets/PreferenceSwitch.h"

namespace {

Registered<SettingsScreenController> registered;
constexpr const char* shownStatus = "do_not_disturb";  // what the switch shows of the player's own choice

std::string ChosenStatus() {
  const Customer* customer = Customer::Instance();
  return (customer ? customer->custId : "") + "_online_status";
}

}  // namespace

void SettingsScreenController::Open() {
  CanvasOverlay::Instance()->Open<SettingsScreenController>("SettingsScreenController");
}

void SettingsScreenController::Bind(Binder& bind) {
  bind("navBar", navBar)("cameraController", cameraController)("languageLabel", languageLabel)(
      "nicknameLabel", nicknameLabel);
  bind("createAccountButton", createAccountButton);
  bind("purchaseHistory", purchaseHistory)("batterySaver", batterySaver)("olderRendering", olderRendering);
  bind("developer", developer);
  bind("doNotDisturb", doNotDisturb)("advertsButton", advertsButton);
  bind.Action("AdvertsPressed", [](Object&) { AdConsent::ShowForm(); });
  bind.Action("OnlineStatusChanged", &SettingsScreenController::OnlineStatusChanged);
  bind.Action("Back", &SettingsScreenController::Back);
  bind.Action("ApplyOptions", std::function([](Object&) { DeviceOptions::Apply(); }));
  bind.Action("LanguagePressed", &SettingsScreenController::LanguagePressed);
  bind.Action("NicknamePressed", &SettingsScreenController::NicknamePressed);
  bind.Action("CreateAccountPressed", [](Object&) { CreateAccountPopup::Open(); });
  bind.Action("AccountPressed", &SettingsScreenController::AccountPressed);
  bind.Action("RedeemPressed", &SettingsScreenController::RedeemPressed);
  bind.Action("InvitePressed", [this](Object&) {
    AppStaticData::Get().sceneTab = 2;
    world().scenes.Load("FriendsScene", SceneMode::Add);
  });
  bind.Action("SignOutPressed", [](Object&) { SignOut::Ask(); });
  bind.Action("PurchaseHistoryButtonPressed", &SettingsScreenController::PurchaseHistoryButtonPressed);
  bind.Action("OlderiOSRenderingFixButtonPressed",
              &SettingsScreenController::OlderiOSRenderingFixButtonPressed);
  bind.Action("OwnAllCardsTogglePressed", &SettingsScreenController::OwnAllCardsTogglePressed);
}

void SettingsScreenController::Awake() {
  LocalisationManager::Get().languageChanged.Add(this, &SettingsScreenController::ShowLanguage);
  LocalisationManager::Get().languageChanged.Add(this, &SettingsScreenController::ShowAccount);
  CustomerManager::Instance()->CustomerUpdatedDelegate.Add(this, &SettingsScreenController::ShowAccount);
  if (Customer* customer = Customer::Instance())
    customer->nicknameChanged.Add(this, &SettingsScreenController::ShowAccount);
}

void SettingsScreenController::Opened() {
  batterySaver->SetActive(RemoteConfigVariablesManager::GetBoolVariable("fpsOptionsEnabled"));
  olderRendering->SetActive(!Services::Current().device.IsAndroid());
  advertsButton->SetActive(AdConsent::IsRequired());
  developer->SetActive(AppStaticData::Get().environment == "staging");
  ShowLanguage();
  ShowAccount();
  Preferences& preferences = Services::Current().preferences;
  preferences.SetInt(shownStatus, preferences.GetInt(ChosenStatus(), 1));
  doNotDisturb->Refresh();
}

// Others see the player as busy, and no invitation arrives.
void SettingsScreenController::OnlineStatusChanged() {
  Preferences& preferences = Services::Current().preferences;
  preferences.SetInt(ChosenStatus(), preferences.GetInt(shownStatus, 1));
  CustomerManager::Instance()->SetOnlineStatus(OnlineStatus::Online);
}

void SettingsScreenController::ShowLanguage() {
  const auto& manager = LocalisationManager::Get();
  for (const Language& language : manager.Languages()) {
    if (language.key == manager.languageKey) languageLabel->SetText(language.name);
  }
}

void SettingsScreenController::ShowAccount() {
  const Customer* customer = Customer::Instance();
  nicknameLabel->SetText(customer ? customer->ShownNickname() : "");
  createAccountButton->SetActive(CustomerManager::Instance()->IsGuest());
}

void SettingsScreenController::OlderiOSRenderingFixButtonPressed() {
  Preferences& preferences = Services::Current().preferences;
  const bool reduced = preferences.GetInt("isOlderiOSRenderingMode") == 1;
  preferences.SetInt("showTargetingLine", reduced ? 0 : 1);
  for (auto* option : object().GetAllInChildren<PreferenceSwitch>()) option->Refresh();
  DeviceOptions::Apply();
}

void SettingsScreenController::OwnAllCardsTogglePressed() {
  AppStaticData::Get().ownAllCards = Services::Current().preferences.GetInt("own_all_cards") == 1;
  AppStaticData::Get().interstitialOverride =
      Services::Current().preferences.GetInt("interstitial_override") == 1;
}

void SettingsScreenController::Back() {
  if (cameraController->CurrentView() == 0) return Close();
  navBar->SetTitle("Settings");
  cameraController->MainButtonPressed();
}

void SettingsScreenController::PurchaseHistoryButtonPressed() {
  purchaseHistory->Load();
  navBar->SetTitle("Purchase history");
  cameraController->ThirdViewButtonPressed();
}
void SettingsScreenController::AccountPressed() {
  navBar->SetTitle("Account");
  cameraController->SecondViewButtonPressed();
}
void SettingsScreenController::LanguagePressed() { LanguagePopup::Open(); }
void SettingsScreenController::RedeemPressed() {
  RedeemCodeView::Open().afterPacks = [] { AppStaticData::Get().opensSettings = true; };
}

void SettingsScreenController::NicknamePressed() {
  CanvasOverlay::Instance()->Open<Popup>("Profile/ProfileNicknamePopup");
}
