#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/data/Records.h"

class Clock;
class Network;
struct HttpResponse;

struct SignInProvider {
  std::string provider;  // "password", "google", "apple"
  std::string name;
  template <class V>
  void Members(V&& v) {
    v("provider", provider);
    v("name", name);
  }
};

// Who is signed in on this device.
struct SignInAccount {
  std::string uid;
  std::string email;
  bool emailVerified = false;
  bool isAnonymous = false;
  std::vector<SignInProvider> providers;
  template <class V>
  void Members(V&& v) {
    v("uid", uid);
    v("email", email);
    v("emailVerified", emailVerified);
    v("isAnonymous", isAnonymous);
    v("providers", providers);
  }
};

// Accounts and proof of who is playing. The account stays signed in across restarts.
class SignIn {
 public:
  // The message is empty after success; else it is the end of a localisation key "LK_Firebase_...".
  using Done = std::function<void(const std::string& message)>;

  SignIn(Network& network, const Clock& clock, std::filesystem::path file);

  const SignInAccount* Account() const { return account ? &*account : nullptr; }
  Event<> changed;  // another account, or none
  // The account was signed out because of a new password.
  bool HasNewPassword() const { return hasNewPassword; }

  // The guest who played on this device, else a new one.
  void AsGuest(Done done);
  void SignUp(const std::string& email, const std::string& password, Done done);
  void WithEmail(const std::string& email, const std::string& password, Done done);
  // "google" or "apple"; the names that were made on this device are offered to choose from.
  void WithProvider(const std::string& provider, const std::string& name, Done done);
  void NamesAt(const std::string& provider, std::function<void(std::vector<std::string>)> done);
  void SignOut();

  void LinkEmail(const std::string& email, const std::string& password, Done done);
  void LinkProvider(const std::string& provider, const std::string& name, Done done);
  void Unlink(const std::string& provider, Done done);
  void Reauthenticate(const std::string& password, Done done);
  void ReauthenticateWith(const std::string& provider, const std::string& name, Done done);
  void ChangeEmail(const std::string& email, Done done);
  void ChangePassword(const std::string& password, Done done);
  void SendVerification(Done done);
  void SendPasswordReset(const std::string& email, Done done);
  void DeleteAccount(Done done);
  void Reload(Done done);  // asks again, as for a confirmed e-mail address

  // Proof of the account for the backend, renewed when it is about to end or when asked; empty when that
  // fails or nobody is signed in. Calls back at once if it can.
  void IdToken(bool renew, std::function<void(const std::string& token)> done);

 private:
  Network& network;
  const Clock& clock;
  const std::filesystem::path file;
  const std::filesystem::path guestFile;  // a guest's key once more: nothing else opens the account
  const std::filesystem::path secretFile;
  std::optional<SignInAccount> account;
  std::string idToken, refreshToken;
  int64_t idTokenEnd = 0;
  bool hasNewPassword = false;
  int generation = 0;  // answers for an account that has left since are not taken
  std::vector<std::function<void(const std::string&)>> waitingForToken;

  void Load();
  static bool Save(const std::filesystem::path& file, const SignInAccount& account,
                   const std::string& refreshToken);
  void Leave();
  void Ask(const std::string& method, const std::string& path, const Json& body, Done done);
  void AskAsDevice(const char* path, const std::string& provider, const std::string& name, Done done);
  std::string DeviceSecret() const;  // empty when it can't be kept
  std::string Accept(const HttpResponse& response);
  void Renew();
  void AnswerWaiting(const std::string& token);
};
