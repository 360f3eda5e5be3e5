#pragma once
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>

#include "account/Customer.h"
#include "app/Session.h"
#include "engine/core/Singleton.h"
#include "services/LiveDatabase.h"
#include "services/SignIn.h"

class LoadingBar;

// How far signing in has come. The numbers are fixed: they are reported.
enum class SignInState {
  COMPLETED = 0,
  ERROR_FIREBASE_NO_USER = 1,   // nobody is signed in on this device
  ERROR_FIREBASE_NO_TOKEN = 2,  // the account can't be proved now
  ERROR_BACKEND = 3,            // the backend can't be reached, or answered nonsense
  ERROR_BACKEND_AUTH = 4,       // the backend refused the account
  AUTHENTICATED = 5,            // the backend knows the player; loading goes on
};

// Owns the signed-in player: opens and renews the session, loads the player, keeps profile and presence
// current, and signs out.
class CustomerManager : public Singleton<CustomerManager>, public SessionProvider {
 public:
  std::unique_ptr<Customer> customer;
  DataReference custProfileRef;
  const SignInAccount* firebaseUser() const;  // null when nobody is signed in
  bool IsGuest() const;                       // whose cards are on this device only
  Event<> CustomerUpdatedDelegate;            // the profile changed

  // --- Signing in ---
  std::function<void(SignInState)> signInCallback;
  Ref<LoadingBar> loadingBar;
  // For the account that is signed in on this device. Calls back with AUTHENTICATED and COMPLETED, or with
  // one error. What ran before is stopped, and what was loaded is forgotten.
  void StartSignIn();
  // Loads the player once the backend knows who it is: launch/PlayerLoading.
  std::function<Routine(Customer&, Ref<LoadingBar>)> loadPlayer;
  struct NoAnswer : std::runtime_error {  // ends the sign-in with ERROR_BACKEND
    using std::runtime_error::runtime_error;
  };
  void ClearForLogout(bool loadLaunchScene = true);
  void SignOut();        // the same once this frame is over: its screen may need the player until then
  void SwitchAccount();  // of the same person, who still wants the friend that has invited them

  // --- Presence, as others see it ---
  void SetOnlineStatus(OnlineStatus status);
  Event<OnlineStatus> presenceChanged;  // or said again
  void SetGameActive(const std::string& gameID);
  void SetGameInactive();
  void UpdateBotDifficulty(bool increase);

  // --- The player's state ---
  void UpdateCustomerCurrency();
  // Tells the operator how to reach the player, if there is an address.
  void UpdateCustomerInfo();
  void GetStatusUser(std::function<void(bool)> done);
  bool CheckIfStillTradeBanned();

  // --- The days in which a new player may say whose friend they are ---
  void OpenReferralWindow();           // only ever once
  bool MayEnterReferralCode() const;   // guests may after they have got an account
  int64_t SecondsToEnterCode() const;  // as they are told: nobody reads fewer hours than are left
  std::string GetReferrersCode();      // of a friend's link that the player came by
  void ForgetReferrersCode();
  void ReferralCodeRegistered();

  // --- For the request layer ---
  const Session* CurrentSession() const override;
  Routine OpenSession() override;

  void Awake() override;
  void OnDestroy() override;

 private:
  RoutineHandle signingIn;
  SignInState sessionFailure = SignInState::ERROR_BACKEND;  // why there is no session
  OnlineStatus presence = OnlineStatus::Offline;
  bool isAway = false;  // then others see the player busy
  DataListenerId profileListener = 0;

  Routine SignInPlayer();
  Routine ExchangeSession(std::string uid);
  void Report(SignInState state);
  void AccountGone();

  void Greet();  // once the player is loaded
  void ListenToProfile();
  void ListenToPossessions();
  void PossessionsChanged();
  void ProfileChanged(const DataSnapshot& snapshot);
  void WritePresence();
  void AskWhetherConfirmed();
  void ForgetReminders();
  void ApplicationPause(bool paused);
  void ApplicationQuit();
  void Referred(const std::string& code);
};
