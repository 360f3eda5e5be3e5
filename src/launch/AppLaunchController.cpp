#include "launch/AppLaunchController.h"

#include "account/AccountOptions.h"
#include "account/CustomerManager.h"
#include "account/MultiAccountWarningPopup.h"
#include "app/AppStaticData.h"
#include "app/Backend.h"
#include "app/Localised.h"
#include "app/StorePage.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "launch/AppInitialiser.h"
#include "launch/LoadingBarView.h"
#include "matches/LostMatch.h"
#include "onboarding/GameIntroController.h"
#include "services/Services.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<AppLaunchController> registered;

const char* TitleOf(PublicDataRequest::Outcome outcome) {
  switch (outcome) {
    case PublicDataRequest::Outcome::Maintenance:
      return "We'll be right back";
    case PublicDataRequest::Outcome::UpdateNeeded:
      return "A new version is here";
    case PublicDataRequest::Outcome::NoRoom:
      return "No room left";
    case PublicDataRequest::Outcome::Unanswered:
      return "No connection";
    default:
      return "Something went wrong";
  }
}

const char* Explain(SignInState state) {
  switch (state) {
    case SignInState::ERROR_FIREBASE_NO_TOKEN:
      return "We couldn't confirm your account. Check your connection and try again.";
    case SignInState::ERROR_BACKEND_AUTH:
      return "Your account was not accepted. Please sign in again.";
    default:
      return "The server can't be reached right now. Please try again.";
  }
}

}  // namespace

void AppLaunchController::Bind(Binder& bind) {
  bind("loadingBar", loadingBar)("signInOptions", signInOptions)("notice", notice);
  bind("noticeTitle", noticeTitle)("noticeText", noticeText)("signOutButton", signOutButton);
  bind("retryButton", retryButton)("storeButton", storeButton);
  bind.Action("RetryPressed", &AppLaunchController::RetryPressed);
  bind.Action("SignOutPressed", &AppLaunchController::SignOutPressed);
  bind.Action("StorePressed", [this](Object&) {
    if (!StorePage::Open()) RetryPressed();
  });
}

void AppLaunchController::Start() {
  DetectOlderiOSDevicesAndSetRenderingMode();
  RequestOverlay*& overlay = Backend::Current().overlay;
  if (overlay) overlay->HideWaitingView();
  overlay = this;  // this screen has its own place for problems
  AppStaticData::Get().appLoaded = false;
  CustomerManager* manager = CustomerManager::Instance();
  manager->SetOnlineStatus(OnlineStatus::Offline);  // whoever comes for a maintenance can't be challenged
  manager->loadingBar = loadingBar.Get();
  manager->signInCallback = [self = Ref(*this)](SignInState state) {
    if (self) self->SignInChanged(state);
  };
  signInOptions->succeeded.Add(this, &AppLaunchController::SignIn);
  StartRoutine(Launch());
}

void AppLaunchController::OnDestroy() {
  if (Backend::Current().overlay == this) Backend::Current().overlay = nullptr;
}

Routine AppLaunchController::Launch() {
  ShowOnly(loadingBar->object());
  AppInitialiser* initialiser = AppInitialiser::Instance();
  co_await initialiser->Run(loadingBar);
  if (initialiser->outcome == PublicDataRequest::Outcome::Ready) co_return SignIn();
  ShowNotice(TitleOf(initialiser->outcome), initialiser->message, false);
  if (initialiser->outcome == PublicDataRequest::Outcome::Unanswered) co_await GoOnOnceAnswered();
}

Routine AppLaunchController::GoOnOnceAnswered() {
  constexpr double pause = 2;
  do co_await Seconds(pause);
  while ((co_await Services::Current().database.Reference("public").Read()).unanswered);
  StartRoutine(Launch());
}

void AppLaunchController::SignIn() {
  ShowOnly(loadingBar->object());
  problem.clear();
  CustomerManager::Instance()->StartSignIn();
}

void AppLaunchController::SignInChanged(SignInState state) {
  switch (state) {
    case SignInState::AUTHENTICATED:
      break;
    case SignInState::COMPLETED:
      PlayerFullyLoaded();
      break;
    case SignInState::ERROR_FIREBASE_NO_USER:
      ShowOnly(signInOptions->object());
      break;
    default:
      ShowNotice("Something went wrong", problem.empty() ? Localised::Of(Explain(state)) : problem,
                 state == SignInState::ERROR_BACKEND_AUTH || !CustomerManager::Instance()->IsGuest());
  }
}

void AppLaunchController::PlayerFullyLoaded() {
  Backend::Current().overlay = CanvasOverlay::Instance();
  AppStaticData::Get().homeScreenVisited = false;
  StartRoutine(OpenFirstScene());
}

Routine AppLaunchController::OpenFirstScene() {
  MultiAccountWarningPopup::WelcomePlayer();
  co_await Until([this] { return !world().Find<MultiAccountWarningPopup>(); });
  bool isTakenUp = false;
  co_await LostMatch::TakeUp(isTakenUp);
  AppStaticData::Get().appLoaded = !GameIntroController::IsDue();  // until then links wait
  if (!isTakenUp) GameIntroController::LoadNextScene();
}

void AppLaunchController::ShowNotice(const std::string& title, const std::string& text, bool offersSignOut) {
  noticeTitle->SetText(Localised::Of(title));
  noticeText->SetText(text);
  signOutButton->SetActive(offersSignOut);
  const bool isOld = AppInitialiser::Instance()->outcome == PublicDataRequest::Outcome::UpdateNeeded;
  storeButton->SetActive(isOld);
  retryButton->SetActive(!isOld);
  ShowOnly(*notice);
}

void AppLaunchController::ShowOnly(Object& part) {
  for (Object* each : {&loadingBar->object(), &signInOptions->object(), notice.Get()})
    each->SetActive(each == &part);
}

void AppLaunchController::RetryPressed() {
  StopAllRoutines();
  StartRoutine(Launch());
}
void AppLaunchController::SignOutPressed() { CustomerManager::Instance()->ClearForLogout(); }

void AppLaunchController::ShowErrorView(const std::string& text) { problem = text; }
void AppLaunchController::ShowWaitingView(const std::string& text) {
  loadingBar->UpdateLoadingBar(loadingBar->Fill(), text);
}
void AppLaunchController::HideWaitingView() {
  loadingBar->UpdateLoadingBar(loadingBar->Fill(), Localised::Of("Connected again"));
}

void AppLaunchController::DetectOlderiOSDevicesAndSetRenderingMode() {
  static constexpr std::string_view older[] = {
      "iPhone",       "iPhone3G", "iPhone3GS",    "iPad1Gen",     "iPhone4",  "iPad2Gen", "iPhone4S",
      "iPad3Gen",     "iPhone5",  "iPadMini1Gen", "iPad4Gen",     "iPhone5C", "iPhone5S", "iPadAir1",
      "iPadMini2Gen", "iPhone6",  "iPhone6Plus",  "iPadMini3Gen", "iPadAir2"};
  Services& services = Services::Current();
  if (std::find(std::begin(older), std::end(older), services.device.model) == std::end(older)) return;
  if (services.preferences.Has("isOlderiOSRenderingMode")) return;  // the player's own choice stays
  services.preferences.SetInt("isOlderiOSRenderingMode", 1);
  services.preferences.SetInt("showTargetingLine", 0);
}
