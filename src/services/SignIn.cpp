#include "services/SignIn.h"

#include <fmt/format.h>

#include <random>

#include "engine/core/Clock.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "services/Network.h"
#include "services/Services.h"
#include "services/WebAddress.h"

namespace {
constexpr int64_t renewBefore = 60'000;
constexpr double timeout = 10;
// A whole class may sign in at once, and each password takes the operator a while.
constexpr double passwordTimeout = 20;
constexpr const char* unreachable = "The server can't be reached.";
constexpr const char* signInAgain = "Please sign in again first.";
constexpr const char* passwordIsNew = "The password is new.";
constexpr const char* deviceIsFull = "This device has no room left.";

void Remove(const std::filesystem::path& file) {
  std::error_code ignored;
  std::filesystem::remove(file, ignored);
}
}  // namespace

SignIn::SignIn(Network& network, const Clock& clock, std::filesystem::path file)
    : network(network),
      clock(clock),
      file(std::move(file)),
      guestFile(this->file.parent_path() / "guest.json"),
      secretFile(this->file.parent_path() / "device-secret.txt") {
  Load();
}

void SignIn::Load() {
  if (!std::filesystem::exists(file)) return;
  try {
    const Json saved = ParseJson(ReadFile(file));
    refreshToken = ValueOr(saved, "refreshToken", "");
    if (!refreshToken.empty()) account = FromJson<SignInAccount>(saved.at("account"));
  } catch (const std::exception& error) {
    LogWarning("Who was signed in can't be read: {}", error.what());
    refreshToken.clear();
    SetAside(file);
  }
}

bool SignIn::Save(const std::filesystem::path& file, const SignInAccount& account,
                  const std::string& refreshToken) {
  try {
    WriteFile(file, JsonText({{"account", ToJson(account)}, {"refreshToken", refreshToken}}));
    return true;
  } catch (const std::exception& error) {
    LogWarning("Who is signed in can't be kept: {}", error.what());
    return false;
  }
}

void SignIn::Ask(const std::string& method, const std::string& path, const Json& body, Done done) {
  const std::string language = Services::Current().preferences.GetText("language");  // for the mails
  const auto send = [=, this, before = generation](const std::string& token) {
    HttpRequest request{.url = network.Address() + path + "?locale=" + language,
                        .method = method,
                        .body = JsonText(body),
                        .timeout = body.contains("password") ? passwordTimeout : timeout};
    if (!token.empty()) request.headers.emplace_back("Authorization", "Bearer " + token);
    network.Send(std::move(request), [=, this](const HttpResponse& response) {
      const std::string message = before == generation ? Accept(response) : signInAgain;
      if (done) done(message);
    });
  };
  if (account) {
    IdToken(false, send);
  } else {
    send("");
  }
}

// Takes over whatever the answer says of the account; returns the message of a failure.
std::string SignIn::Accept(const HttpResponse& response) {
  const auto answer = TryParseJson(response.body);
  if (!response.Ok()) {
    constexpr int fault = 500;  // what it says of it is for developers
    const Json* error = answer && response.status != fault ? FindMember(*answer, "error") : nullptr;
    const std::string message = error ? ValueOr(*error, "message", "") : "";
    return message.empty() ? unreachable : message;
  }
  if (!answer || !answer->is_object()) return unreachable;
  if (!FindMember(*answer, "uid")) return "";
  const std::string before = account ? account->uid : "";
  const std::string newToken = ValueOr(*answer, "refreshToken", refreshToken.c_str());
  SignInAccount answered;
  try {
    answered = FromJson<SignInAccount>(*answer);
  } catch (const DataError& error) {
    LogWarning("The answer to a sign-in makes no sense: {}", error.what());
    return unreachable;
  }
  // A new guest whose key can't be kept would be lost with the end of the game.
  if (!Save(file, answered, newToken) && answered.isAnonymous && answered.uid != before) return deviceIsFull;
  if (answered.isAnonymous) {
    if (newToken != refreshToken || !std::filesystem::exists(guestFile)) Save(guestFile, answered, newToken);
  } else if (account && account->isAnonymous && answered.uid == before) {
    Remove(guestFile);  // there are other ways in now, and this one asks for nothing
  }
  account = std::move(answered);
  refreshToken = newToken;
  if (FindMember(*answer, "idToken")) {
    idToken = ValueOr(*answer, "idToken", "");
    idTokenEnd = clock.UtcNow() + ValueOr(*answer, "expiresIn", int64_t{0}) * 1000;
  }
  if (account->uid != before) {
    ++generation;
    AnswerWaiting("");  // they asked for the former account
    changed();
  }
  return "";
}

// The accounts of Google and Apple that were made here belong to this device.
void SignIn::AskAsDevice(const char* path, const std::string& provider, const std::string& name, Done done) {
  const std::string secret = DeviceSecret();
  if (secret.empty()) return done ? done(deviceIsFull) : void();
  Ask("POST", path, {{"provider", provider}, {"name", name}, {"secret", secret}}, std::move(done));
}

std::string SignIn::DeviceSecret() const {
  try {
    if (std::filesystem::exists(secretFile)) return ReadFile(secretFile);
    std::random_device chance;
    std::string secret;
    while (secret.size() < 64) secret += fmt::format("{:08x}", chance());
    WriteFile(secretFile, secret);
    return secret;
  } catch (const std::exception& error) {
    LogWarning("This device's secret can't be kept: {}", error.what());
    return "";
  }
}

void SignIn::AsGuest(Done done) {
  const auto saved = std::filesystem::exists(guestFile) ? TryParseJson(ReadFile(guestFile)) : std::nullopt;
  if (!saved) return Ask("POST", "identity/anonymous", Json::object(), std::move(done));
  Ask("POST", "identity/refresh", {{"refreshToken", ValueOr(*saved, "refreshToken", "")}},
      [this, done = std::move(done)](const std::string& message) {
        if (message != signInAgain && message != passwordIsNew) return done(message);
        SetAside(guestFile);
        AsGuest(done);
      });
}
void SignIn::SignUp(const std::string& email, const std::string& password, Done done) {
  Ask("POST", "identity/signUp", {{"email", email}, {"password", password}}, std::move(done));
}
void SignIn::WithEmail(const std::string& email, const std::string& password, Done done) {
  const std::string& device = Services::Current().device.id;  // where others' guesses keep nobody out
  Ask("POST", "identity/signIn", {{"email", email}, {"password", password}, {"device", device}},
      std::move(done));
}
void SignIn::WithProvider(const std::string& provider, const std::string& name, Done done) {
  AskAsDevice("identity/signIn", provider, name, std::move(done));
}

void SignIn::NamesAt(const std::string& provider, std::function<void(std::vector<std::string>)> done) {
  network.Send({.url = network.Address() + "identity/names",
                .method = "POST",
                .body = JsonText({{"provider", provider}, {"secret", DeviceSecret()}}),
                .timeout = timeout},
               [done = std::move(done)](const HttpResponse& response) {
                 std::vector<std::string> names;
                 const auto answer = response.Ok() ? TryParseJson(response.body) : std::nullopt;
                 if (answer && answer->is_array()) {
                   for (const Json& name : *answer) {
                     if (name.is_string()) names.push_back(name);
                   }
                 }
                 done(std::move(names));
               });
}

void SignIn::SignOut() {
  if (!account) return;
  if (account->isAnonymous) {
    if (!Save(guestFile, *account, refreshToken)) return;
  } else {
    network.Send({.url = network.Address() + "identity/signOut",
                  .method = "POST",
                  .body = JsonText({{"refreshToken", refreshToken}}),
                  .timeout = timeout});
  }
  Leave();
}

void SignIn::Leave() {
  if (!account) return;
  account.reset();
  idToken.clear();
  refreshToken.clear();
  idTokenEnd = 0;
  ++generation;
  Remove(file);
  AnswerWaiting("");
  changed();
}

void SignIn::LinkEmail(const std::string& email, const std::string& password, Done done) {
  Ask("POST", "identity/link", {{"email", email}, {"password", password}}, std::move(done));
}
void SignIn::LinkProvider(const std::string& provider, const std::string& name, Done done) {
  AskAsDevice("identity/link", provider, name, std::move(done));
}
void SignIn::Unlink(const std::string& provider, Done done) {
  Ask("POST", "identity/unlink", {{"provider", provider}}, std::move(done));
}
void SignIn::Reauthenticate(const std::string& password, Done done) {
  Ask("POST", "identity/reauthenticate", {{"password", password}}, std::move(done));
}
void SignIn::ReauthenticateWith(const std::string& provider, const std::string& name, Done done) {
  AskAsDevice("identity/reauthenticate", provider, name, std::move(done));
}
void SignIn::ChangeEmail(const std::string& email, Done done) {
  Ask("POST", "identity/changeEmail", {{"email", email}}, std::move(done));
}
void SignIn::ChangePassword(const std::string& password, Done done) {
  Ask("POST", "identity/changePassword", {{"password", password}}, std::move(done));
}
void SignIn::SendVerification(Done done) {
  Ask("POST", "identity/sendVerification", Json::object(), std::move(done));
}
void SignIn::SendPasswordReset(const std::string& email, Done done) {
  const std::string& device = Services::Current().device.id;
  Ask("POST", "identity/sendPasswordReset", {{"email", email}, {"device", device}}, std::move(done));
}
void SignIn::DeleteAccount(Done done) {
  Ask("DELETE", "identity/account", Json(), [this, done = std::move(done)](const std::string& message) {
    if (message.empty() && account && account->isAnonymous) Remove(guestFile);
    if (message.empty()) Leave();
    if (done) done(message);
  });
}
void SignIn::Reload(Done done) { Ask("GET", "identity/account", Json(), std::move(done)); }

void SignIn::IdToken(bool renew, std::function<void(const std::string&)> done) {
  if (!account || (!renew && idTokenEnd - clock.UtcNow() > renewBefore)) {
    done(idToken);
    return;
  }
  waitingForToken.push_back(std::move(done));
  if (waitingForToken.size() == 1) Renew();
}

void SignIn::Renew() {
  network.Send({.url = network.Address() + "identity/refresh",
                .method = "POST",
                .body = JsonText({{"refreshToken", refreshToken}}),
                .timeout = timeout},
               [this, before = generation](const HttpResponse& response) {
                 if (before != generation) return;  // those who waited have been told
                 const std::string message = Accept(response);
                 hasNewPassword = message == passwordIsNew;
                 if (response.status == 401) return SignOut();  // deleted, or signed out everywhere
                 if (!message.empty()) {
                   idToken.clear();
                   idTokenEnd = 0;
                 }
                 AnswerWaiting(idToken);
               });
}

void SignIn::AnswerWaiting(const std::string& token) {
  for (const auto& done : std::exchange(waitingForToken, {})) done(token);
}
