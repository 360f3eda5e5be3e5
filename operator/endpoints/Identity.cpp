#include "operator/Identity.h"

#include "engine/data/Records.h"
#include "engine/data/Unicode.h"
#include "operator/Limits.h"
#include "operator/Operator.h"
#include "operator/Page.h"
#include "operator/endpoints/Endpoints.h"

namespace {

constexpr int64_t sessionLife = 3600 * 1000;

Response Secret(const Json& json) {
  Response response(json);
  response.confidential = true;
  return response;
}

Token ProofOf(const Call& call) { return {call.uid, call.authenticated, {}, call.login}; }
Password PasswordOf(const Call& call) { return {call.Text("password"), call.slow}; }

bool HasPassword(const Call& call) { return FindMember(call.Body(), "password"); }

HostedAccount HostedOf(const Call& call) {
  return {call.Text("provider"), call.Text("name"), call.Text("secret")};
}

// The device on which the account's player was last. Only the two and the operator know its name.
std::string OwnDevice(Call& call, const std::string& account) {
  return call.host.store
      .Value<std::string>(
          "SELECT device FROM customer JOIN account USING (uid) WHERE account.email = ? AND device = ?",
          account, ValueOr(call.Body(), "device", ""))
      .value_or("");
}

// Not for an account that has signed in from there lately: neighbours don't pay for a thief.
bool CostsTheAddress(const Call& call, const std::string& account) {
  const std::string& line = call.request.line;
  return !line.empty() &&
         call.host.shares.Taken(limits::isKnownHere, Tokens::Hash(account) + line, call.now) == 0;
}

// Some answers tell whether an address has an account, as signing in does: nobody learns it faster there.
void CountQuestion(Call& call, const std::string& email) {
  if (!call.slow.HasBegun() && OwnDevice(call, email).empty() && CostsTheAddress(call, email))
    call.host.shares.Try(limits::guessesAtOne, call.request.line, call.now);
}

// A wrong password costs the account a guess from this address and one from everywhere, so that nobody keeps
// its owner out from elsewhere, nor on a device of their own, which has guesses for itself. It costs the
// address one, too, unless the account has signed in from there lately: neighbours don't pay for a thief. All
// are counted before the slow look at them.
Json Guess(Call& call, const std::string& account, const std::function<Json()>& signIn) {
  Shares& shares = call.host.shares;
  const std::string &line = call.request.line, whose = Tokens::Hash(account), here = whose + line,
                    device = OwnDevice(call, account);
  std::vector<std::pair<const Limit&, std::string>> guesses;
  if (!device.empty()) {
    guesses.emplace_back(limits::guessesHere, whose + device);
  } else {
    guesses.emplace_back(limits::guessesHere, here);
    guesses.emplace_back(limits::guesses, whose);
    if (CostsTheAddress(call, account)) guesses.emplace_back(limits::guessesAtOne, line);
  }
  if (!call.slow.HasBegun()) {
    for (const auto& [limit, of] : guesses) shares.Check(limit, of, call.now);
    for (const auto& [limit, of] : guesses) shares.Take(limit, of, call.now);
  }
  const Json answer = signIn();
  for (const auto& [limit, of] : guesses) shares.GiveBack(limit, of);
  shares.Take(limits::isKnownHere, here, call.now);
  return answer;
}

// Each leaves a key behind, which is kept for an hour and more.
void CountKey(Call& call, const std::string& uid) { call.host.shares.Try(limits::signIns, uid, call.now); }

Response SignedIn(Call& call, const Json& account) {
  const std::string &uid = account.at("uid").get_ref<const std::string&>(), &line = call.request.line;
  if (!line.empty() &&
      call.host.store.Has("SELECT 1 FROM account WHERE uid = ? AND created = ?", uid, call.now))
    call.host.shares.Try(limits::newPlayers, line, call.now);
  CountKey(call, uid);
  return Secret(account);
}

Response OpenSession(Call& call) {
  const auto account = call.host.tokens.Find(TokenKind::Id, call.Text("token"), call.now);
  if (!account) throw Refusal(401, "The ID token has expired", {}, 401);
  const bool isNew = call.host.customers.IdOf(account->uid).empty();
  CountKey(call, account->uid);
  // A new player may begin with the first run, which brings the first cards.
  if (isNew && ValueOr(call.Body(), "firstRun", false))
    call.host.database.Write(DataPath("prefs/" + account->uid + "/firstRun/position"), 0, call.now);
  const std::string customer = call.host.customers.Enter(account->uid, call.now);
  call.host.customers.See(customer, call.now);
  call.host.alerts.ForgetOld(customer, call.now);
  CountAsBrought(call.host, customer, call.now);
  const std::string device = ValueOr(call.Body(), "device", "");
  call.host.store.Run("UPDATE customer SET device = ? WHERE id = ?", device, customer);
  call.host.customers.ForgetOthersOn(device, customer, call.now);
  return Secret({{"token", call.host.tokens.Issue(TokenKind::Session, *account, call.now, sessionLife)},
                 {"customerId", customer},
                 {"isNew", isNew},
                 {"sessionTTL", sessionLife},
                 {"possessions", call.host.database.Read(DataPath("possessions/" + customer))}});
}

// Tells the game whether a new address waits to be verified, or that one was.
void MarkEmailChange(Call& call, const std::string& uid) {
  const std::string customer = call.host.customers.IdOf(uid);
  if (customer.empty()) return;
  call.host.database.Write(DataPath("cust_profiles/" + customer + "/changed_email"),
                           call.host.identity.HasNewEmail(uid) ? Json(true) : Json(), call.now);
  call.host.customers.PossessionsChanged(customer);
}

void VerifyEmail(Call& call, const std::string& code) {
  MarkEmailChange(call, call.host.identity.VerifyEmail(code, call.now));
}

// Whoever listens to the account with an old password stops hearing of it. Its player comes back by itself.
void EndLines(Call& call, const std::string& uid) {
  for (const std::string& line : call.host.database.connections.Of(uid)) {
    call.host.rooms.Lose(line, call.now);
    call.host.database.End(line, call.now);
  }
}

}  // namespace

static void AddSigningIn(Router& router, Identity& identity) {
  router.Post("authorisation/session", OpenSession, Caller::Anyone);

  router.Post(
      "identity/anonymous", [&](Call& call) { return SignedIn(call, identity.SignUpGuest(call.now)); },
      Caller::Anyone);
  router.Post(
      "identity/signUp",
      [&](Call& call) {
        const std::string email = ToLower(call.Text("email"));
        return SignedIn(call, Guess(call, email, [&] {
                          return identity.SignUp(email, PasswordOf(call), call.locale, call.now);
                        }));
      },
      Caller::Anyone);
  router.Post(
      "identity/signIn",
      [&](Call& call) {
        if (!HasPassword(call)) return SignedIn(call, identity.SignInWith(HostedOf(call), call.now));
        const std::string email = ToLower(call.Text("email"));
        return SignedIn(
            call, Guess(call, email, [&] { return identity.SignIn(email, PasswordOf(call), call.now); }));
      },
      Caller::Anyone);
  router.Post(
      "identity/refresh",
      [&](Call& call) { return SignedIn(call, identity.Refresh(call.Text("refreshToken"), call.now)); },
      Caller::Anyone);
  router.Post(
      "identity/signOut",
      [&](Call& call) {
        identity.SignOut(call.Text("refreshToken"), call.now);
        return Json::object();
      },
      Caller::Anyone);
  router.Post(
      "identity/names",
      [&](Call& call) { return Json(identity.NamesAt(call.Text("provider"), call.Text("secret"))); },
      Caller::Anyone);
}

static void AddAccount(Router& router, Identity& identity) {
  router.Get(
      "identity/account", [&](Call& call) { return identity.Account(call.uid); }, Caller::Account);
  router.Post(
      "identity/link",
      [&](Call& call) {
        if (!HasPassword(call)) return Secret(identity.LinkWith(ProofOf(call), HostedOf(call), call.now));
        CountQuestion(call, ToLower(call.Text("email")));
        return Secret(Guess(call, call.uid, [&] {  // it tells whether the account has this password already
          return identity.Link(ProofOf(call), call.Text("email"), PasswordOf(call), call.locale, call.now);
        }));
      },
      Caller::Account);
  router.Post(
      "identity/unlink",
      [&](Call& call) { return identity.Unlink(ProofOf(call), call.Text("provider"), call.now); },
      Caller::Account);
  router.Post(
      "identity/reauthenticate",
      [&](Call& call) {
        if (!HasPassword(call))
          return Secret(identity.ReauthenticateWith(ProofOf(call), HostedOf(call), call.now));
        return Secret(Guess(call, call.uid, [&] {
          return identity.Reauthenticate(ProofOf(call), PasswordOf(call), call.now);
        }));
      },
      Caller::Account);
  router.Post(
      "identity/changeEmail",
      [&](Call& call) {
        CountQuestion(call, ToLower(call.Text("email")));
        identity.ChangeEmail(ProofOf(call), call.Text("email"), call.locale, call.now);
        MarkEmailChange(call, call.uid);
        return identity.Account(call.uid);
      },
      Caller::Account);
  router.Post(
      "identity/changePassword",
      [&](Call& call) {
        const Json account = identity.ChangePassword(ProofOf(call), PasswordOf(call), call.now);
        EndLines(call, call.uid);
        return Secret(account);
      },
      Caller::Account);
  router.Delete(
      "identity/account",
      [&](Call& call) {
        identity.Delete(ProofOf(call), call.now);
        EndLines(call, call.uid);
        call.host.customers.Leave(call.uid, call.now);
        return Json::object();
      },
      Caller::Account);
  router.Post(
      "identity/sendVerification",
      [&](Call& call) {
        identity.SendVerification(ProofOf(call), call.locale, call.now);
        return Json::object();
      },
      Caller::Account);
}

static void AddMails(Router& router, Identity& identity) {
  // The links of mails open these two pages; the game, opened with one, posts its code.
  router.Get(
      "identity/verifyEmail/{code}",
      [](Call& call) {
        try {
          VerifyEmail(call, call.Part("code"));
        } catch (const Refusal& refusal) {
          Response page = Page(call, "<h1>[[Firebase_" + refusal.message + "]]</h1>");
          page.status = refusal.status;
          return page;
        }
        return Page(call,
                    "<h1>[[Your e-mail address is confirmed.]]</h1><p>[[You can go back to the game.]]");
      },
      Caller::Anyone);
  router.Get(
      "identity/resetPassword/{code}",
      [](Call& call) { return Page(call, ReadFile(call.host.Files() / "pages/new-password.html")); },
      Caller::Anyone);
  router.Post(
      "identity/verifyEmail",
      [](Call& call) {
        VerifyEmail(call, call.Text("code"));
        return Json::object();
      },
      Caller::Anyone);
  router.Post(
      "identity/sendPasswordReset",
      [&](Call& call) {
        CountQuestion(call, ToLower(call.Text("email")));
        identity.SendPasswordReset(call.Text("email"), call.locale, call.now);
        return Json::object();
      },
      Caller::Anyone);
  router.Post(
      "identity/resetPassword",
      [&](Call& call) {
        const std::string code = call.Text("code");
        const std::string uid = Guess(call, code, [&] {  // a used one still tells whether it is the password
          return identity.ResetPassword(code, PasswordOf(call), call.now);
        });
        MarkEmailChange(call, uid);
        EndLines(call, uid);
        return Json::object();
      },
      Caller::Anyone);
}

void AddIdentity(Operator& host) {
  AddSigningIn(host.router, host.identity);
  AddAccount(host.router, host.identity);
  AddMails(host.router, host.identity);
}
