#include "account/CustomerManager.h"

#include <optional>

#include "account/AccountChangePopup.h"
#include "account/AccountRequests.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "app/Backend.h"
#include "app/InBackground.h"
#include "app/LoadingBar.h"
#include "app/Localised.h"
#include "battle/engine/records/GameStaticData.h"
#include "links/DynamicLinkHandler.h"
#include "links/PushNotificationHandler.h"
#include "services/Services.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/NotificationController.h"
#include "ui/popups/BasicPopupController.h"

namespace {

constexpr const char* playerLoggedIn = "player_logged_in";

std::string ReferrersCodeKey(const Customer& customer) { return customer.custId + "_refereesCode"; }

// The next frame begins with the next scene, so none of this one's goes on without the player.
Routine AtEndOfFrame(std::function<void()> call) {
  co_await EndOfFrame();
  call();
}

}  // namespace

void CustomerManager::Awake() {
  Backend::Current().sessions = this;
  Backend::Current().answeredLate.Add(this, [this](const std::string&) {
    PossessionsChanged();
    // Or they would ask for the same once more.
    auto& banner =
        CanvasOverlay::Instance()->Notify<NotificationController>("Notifications/GenericNotification");
    banner.SetText(Localised::Of("Done after all"), true);
    banner.SetText(Localised::Of("The answer has only come now."), false);
  });
  AnalyticsManager::CountGames([self = Ref(this)]() -> AnalyticsManager::Games {
    if (!self || !self->customer) return {};
    return {self->customer->gamesPlayed, self->customer->gameWins};
  });
  ForgetReminders();
  world().paused.Add(this, &CustomerManager::ApplicationPause);
  world().focusChanged.Add(this, [this](bool focused) {
    if (focused) AskWhetherConfirmed();
  });
  world().quitting.Add(this, &CustomerManager::ApplicationQuit);
  Services::Current().signIn.changed.Add(this, [this] {
    if (!firebaseUser()) StartRoutine(AtEndOfFrame([this] { AccountGone(); }));
  });
  DynamicLinkHandler::Get().referred.Add(this, [this](const std::string& code) { Referred(code); });
}

void CustomerManager::OnDestroy() {
  if (Backend::Current().sessions == this) Backend::Current().sessions = nullptr;
  Singleton::OnDestroy();
}

const SignInAccount* CustomerManager::firebaseUser() const { return Services::Current().signIn.Account(); }

bool CustomerManager::IsGuest() const {
  const SignInAccount* account = firebaseUser();
  return account && account->isAnonymous;
}

// --- Signing in ---

void CustomerManager::StartSignIn() {
  signingIn.Stop();
  const SignInAccount* account = firebaseUser();
  if (!account) return Report(SignInState::ERROR_FIREBASE_NO_USER);
  if (custProfileRef) custProfileRef.Off(profileListener);
  custProfileRef = {};
  auto player = std::make_unique<Customer>(account->uid);
  if (customer && customer->firebaseUID == account->uid) {  // answers to what was asked before may still come
    player->custId = customer->custId;
    player->session = customer->session;
  }
  customer = std::move(player);
  signingIn = StartRoutine(SignInPlayer());
}

Routine CustomerManager::SignInPlayer() {
  co_await NextFrame();  // so that `signingIn` can be stopped by the callback
  co_await Backend::Current().EnsureSession();
  if (!customer->session) {
    Report(sessionFailure);
    co_return;
  }
  Services::Current().analytics.SetUser(customer->custId);
  Services::Current().preferences.SetInt(playerLoggedIn, 1);
  custProfileRef = Services::Current().database.Reference("cust_profiles/" + customer->custId);
  ListenToProfile();
  ListenToPossessions();
  if (const std::string code = AppStaticData::Get().referrersCode; !code.empty()) Referred(code);

  const Ref<Customer> player = customer.get();
  Report(SignInState::AUTHENTICATED);
  if (!player) co_return;
  SignInState outcome = SignInState::COMPLETED;
  try {
    co_await loadPlayer(*player, loadingBar);
    Greet();
  } catch (const NoAnswer& problem) {
    LogWarning("The player can't be loaded: {}", problem.what());
    outcome = SignInState::ERROR_BACKEND;
  }
  Report(outcome);
}

void CustomerManager::Report(SignInState state) {
  if (signInCallback) signInCallback(state);
}

void CustomerManager::Greet() {
  custProfileRef.Child("friendVersion").Set(AppStaticData::Get().friendVersion);
  SetOnlineStatus(OnlineStatus::Online);
  UpdateCustomerInfo();
}

// What features keep of the player ends with the `Customer`.
void CustomerManager::ClearForLogout(bool loadLaunchScene) {
  signingIn.Stop();
  Services& services = Services::Current();
  if (customer) {
    if (custProfileRef) custProfileRef.Off(profileListener);
    SetGameInactive();
    SetOnlineStatus(OnlineStatus::Offline);
    if (!customer->custId.empty()) services.database.Reference("device/" + services.device.id).Remove();
    custProfileRef = {};
    AnalyticsManager::SendGenericAnalyticsEvent("log_out");
  }
  PushNotificationHandler::ClearForLogout();
  AppStaticData::Get().ForgetPlayer();
  GameStaticData::ClearData();
  services.preferences.Delete(playerLoggedIn);
  services.preferences.Delete("referee");  // who has invited this player
  services.analytics.SetUser("");
  customer.reset();
  services.database.Reset();
  services.signIn.SignOut();
  if (CanvasOverlay* overlay = CanvasOverlay::Instance()) overlay->ForgetPlayer();
  if (loadLaunchScene) world().scenes.Load("AppLaunchScene");
}

void CustomerManager::SignOut() {
  StartRoutine(AtEndOfFrame([this] { ClearForLogout(); }));
}

void CustomerManager::SwitchAccount() {
  StartRoutine(AtEndOfFrame([this] {
    Preferences& device = Services::Current().preferences;
    const std::string referee = device.GetText("referee"), code = GetReferrersCode();
    ClearForLogout();
    if (!referee.empty()) device.SetText("referee", referee);
    AppStaticData::Get().referrersCode = code;
  }));
}

// It was deleted, or signed out everywhere by a new password. Who has deleted it here knows it.
void CustomerManager::AccountGone() {
  if (!customer || firebaseUser()) return;
  const auto* form = world().Find<AccountChangePopup>();
  const bool isOwnWish = form && form->DeletesAccount();
  ClearForLogout();
  if (isOwnWish) return;
  if (Services::Current().signIn.HasNewPassword()) {
    BasicPopupController::Tell(Localised::Of("New password"),
                               Localised::Of("Your password is changed. Please sign in with the new one."));
  } else {
    CanvasOverlay::ShowErrorMessage(Localised::Of("Your session has ended. Please sign in again."));
  }
}

// --- The session ---

const Session* CustomerManager::CurrentSession() const {
  return customer && customer->session ? &*customer->session : nullptr;
}

Routine CustomerManager::OpenSession() {
  std::string uid;
  // Another player may sign in during the exchange; then theirs follows.
  while (customer && customer->firebaseUID != uid) {
    uid = customer->firebaseUID;
    co_await ExchangeSession(uid);
  }
}

Routine CustomerManager::ExchangeSession(std::string uid) {
  for (const bool renew : {false, true}) {
    const Answer<std::string> proved;
    Services::Current().signIn.IdToken(renew, proved);
    const std::string idToken = co_await proved;
    if (idToken.empty()) {
      sessionFailure = SignInState::ERROR_FIREBASE_NO_TOKEN;
      co_return;
    }
    const auto request = co_await Send<AuthenticationRequest>(idToken);
    if (!customer || customer->firebaseUID != uid) co_return;
    if (request->succeeded) {
      customer->custId = request->answer.customerId;
      customer->session = request->answer;
      co_return;
    }
    const bool refused = request->error.code == 401;
    sessionFailure = refused ? SignInState::ERROR_BACKEND_AUTH : SignInState::ERROR_BACKEND;
    if (!refused) co_return;  // else the proof may have been too old
    if (renew) request->ShowErrorMessage(request->error.code);
  }
}

// --- The player's state ---

void CustomerManager::UpdateCustomerCurrency() {
  if (customer) Send<CurrencyRequest>();
}

// A friend answers an offer, or coins are spent on another device. What this game's own requests change is
// asked for by whoever sent them, once the player may see it.
void CustomerManager::ListenToPossessions() {
  const auto moved = [this, known = customer->session->possessions](const DataSnapshot& now) {
    if (now.value != known && !Backend::Current().sent.contains(now.writer)) PossessionsChanged();
  };
  Services::Current()
      .database.Reference("possessions/" + customer->custId)
      .On(DataEvent::Value, customer.get(), moved);
}

void CustomerManager::PossessionsChanged() {
  if (!customer) return;
  Send<InBackground<CurrencyRequest>>();
  AskWhetherConfirmed();
  customer->possessionsChanged();
}

void CustomerManager::UpdateCustomerInfo() {
  const SignInAccount* account = firebaseUser();
  if (account && !account->email.empty()) Send<CustomerInfoRequest>(account->email);
}

void CustomerManager::GetStatusUser(std::function<void(bool)> done) {
  if (!customer) return done(false);
  Services::Current()
      .database.Reference("status_user/" + customer->firebaseUID)
      .Read([player = Ref(*customer), done = std::move(done)](const DataSnapshot& snapshot) {
        if (!player || !snapshot.error.empty()) return done(false);
        try {
          player->Take(FromJson<PlayerStatus>(snapshot.value));
          done(true);
        } catch (const DataError& error) {
          LogError("The player's status can't be read: {}", error.what());
          done(false);
        }
      });
}

bool CustomerManager::CheckIfStillTradeBanned() {
  if (!customer || customer->tradeBanEndTimestamp == 0) return false;
  customer->tradeBanned = world().clock.UtcNow() < customer->tradeBanEndTimestamp;
  return customer->tradeBanned;
}

void CustomerManager::OpenReferralWindow() {
  constexpr int64_t length = 3 * 24 * 3600;
  if (!customer || customer->custProfile.enterReferralCodeTimestamp != 0) return;
  CustProfile& profile = customer->custProfile;
  profile.enterReferralCodeTimestamp = world().clock.UtcSeconds() + length;
  profile.enterReferralCodeEnabled = true;
  custProfileRef.Child("enter_referral_code_timestamp").Set(profile.enterReferralCodeTimestamp);
  custProfileRef.Child("enter_referral_code_enabled_status").Set(true);
}

// The end isn't written down when it has come: the device's clock may be wrong today, and right tomorrow.
bool CustomerManager::MayEnterReferralCode() const {
  return customer && customer->custProfile.enterReferralCodeEnabled &&
         world().clock.UtcSeconds() < customer->custProfile.enterReferralCodeTimestamp;
}

int64_t CustomerManager::SecondsToEnterCode() const {
  if (!MayEnterReferralCode()) return 0;
  constexpr int64_t hour = 3600;
  const int64_t end = customer->custProfile.enterReferralCodeTimestamp;
  const int64_t left = end - world().clock.UtcSeconds();
  return left > hour ? left + (hour - end % hour) % hour : left;
}

void CustomerManager::ReferralCodeRegistered() {
  if (!customer) return;
  customer->custProfile.enterReferralCodeEnabled = false;
  custProfileRef.Child("enter_referral_code_enabled_status").Set(false);
  ForgetReferrersCode();
}

void CustomerManager::ForgetReferrersCode() {
  Services::Current().preferences.Delete(ReferrersCodeKey(*customer));
  customer->referrersCode.clear();
}

void CustomerManager::Referred(const std::string& code) {
  if (!customer || customer->custId.empty()) return;  // taken up when the player signs in
  Services::Current().preferences.SetText(ReferrersCodeKey(*customer), code);
  customer->referrersCode = code;
  AppStaticData::Get().referrersCode.clear();
}

std::string CustomerManager::GetReferrersCode() {
  if (!customer) return {};
  const std::string key = ReferrersCodeKey(*customer);
  if (Services::Current().preferences.Has(key))
    customer->referrersCode = Services::Current().preferences.GetText(key);
  const bool isOwn = customer->referrersCode == customer->referralCode;  // somebody tries their own link
  return isOwn ? "" : customer->referrersCode;
}
