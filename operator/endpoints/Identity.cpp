#include "operator/Identity.h"

#include "engine/data/Records.h"
#include "operator/Operator.h"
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

Response OpenSession(Call& call) {
  const auto account = call.host.tokens.Find(TokenKind::Id, call.Text("token"), call.now);
  if (!account) throw Refusal(401, "The ID token has expired", {}, 401);
  // A new player may begin with the first run, which brings the first cards.
  if (ValueOr(call.Body(), "firstRun", false) && call.host.customers.IdOf(account->uid).empty())
    call.host.database.Write(DataPath("prefs/" + account->uid + "/firstRun/position"), 0, call.now);
  const std::string customer = call.host.customers.Enter(account->uid, call.now);
  call.host.customers.See(customer, call.now);
  call.host.store.Run("UPDATE customer SET device = ? WHERE id = ?", ValueOr(call.Body(), "device", ""),
                      customer);
  return Secret({{"token", call.host.tokens.Issue(TokenKind::Session, *account, call.now, sessionLife)},
                 {"customerId", customer},
                 {"sessionTTL", sessionLife}});
}

// Tells the game that a new address waits to be verified.
void MarkEmailChange(Call& call, const std::string& uid, const Json& isWaiting) {
  const std::string customer = call.host.customers.IdOf(uid);
  if (!customer.empty())
    call.host.database.Write(DataPath("cust_profiles/" + customer + "/changed_email"), isWaiting, call.now);
}

// Whoever listens to the account with an old password stops hearing of it. Its player comes back by itself.
void EndLines(Call& call, const std::string& uid) {
  for (const std::string& line : call.host.database.connections.Of(uid)) {
    call.host.rooms.Lose(line, call.now);
    call.host.database.End(line, call.now);
  }
}

// --- Signing in ---

Response SignUpGuest(Call& call) { return Secret(call.host.identity.SignUpGuest(call.now)); }

Response SignUp(Call& call) {
  return Secret(call.host.identity.SignUp(call.Text("email"), PasswordOf(call), call.now));
}

Response SignIn(Call& call) {
  Identity& identity = call.host.identity;
  return Secret(HasPassword(call) ? identity.SignIn(call.Text("email"), PasswordOf(call), call.now)
                                  : identity.SignInWith(call.Text("provider"), call.Text("name"), call.now));
}

Response Refresh(Call& call) {
  return Secret(call.host.identity.Refresh(call.Text("refreshToken"), call.now));
}

Response SignOut(Call& call) {
  call.host.identity.SignOut(call.Text("refreshToken"), call.now);
  return Json::object();
}

Response Names(Call& call) { return Json(call.host.identity.NamesAt(call.Part("provider"))); }

// --- The account ---

Response Account(Call& call) { return call.host.identity.Account(call.uid); }

Response Link(Call& call) {
  Identity& identity = call.host.identity;
  return Secret(HasPassword(call)
                    ? identity.Link(ProofOf(call), call.Text("email"), PasswordOf(call), call.now)
                    : identity.LinkWith(ProofOf(call), call.Text("provider"), call.Text("name"), call.now));
}

Response Unlink(Call& call) {
  return call.host.identity.Unlink(ProofOf(call), call.Text("provider"), call.now);
}

Response Reauthenticate(Call& call) {
  Identity& identity = call.host.identity;
  return Secret(HasPassword(call) ? identity.Reauthenticate(ProofOf(call), PasswordOf(call), call.now)
                                  : identity.ReauthenticateWith(ProofOf(call), call.Text("provider"),
                                                                call.Text("name"), call.now));
}

Response ChangeEmail(Call& call) {
  call.host.identity.ChangeEmail(ProofOf(call), call.Text("email"), call.now);
  MarkEmailChange(call, call.uid, true);
  return Json::object();
}

Response ChangePassword(Call& call) {
  const Json account = call.host.identity.ChangePassword(ProofOf(call), PasswordOf(call), call.now);
  EndLines(call, call.uid);
  return Secret(account);
}

Response Delete(Call& call) {
  call.host.identity.Delete(ProofOf(call), call.now);
  EndLines(call, call.uid);
  call.host.customers.Leave(call.uid, call.now);
  return Json::object();
}

// --- Mails ---

Response SendVerification(Call& call) {
  call.host.identity.SendVerification(call.uid, call.now);
  return Json::object();
}

Response VerifyEmail(Call& call) {
  MarkEmailChange(call, call.host.identity.VerifyEmail(call.Part("code"), call.now), nullptr);
  return Response("Your e-mail address is confirmed. You can go back to the game.", "text/plain");
}

Response SendPasswordReset(Call& call) {
  call.host.identity.SendPasswordReset(call.Text("email"), call.now);
  return Json::object();
}

Response ResetPassword(Call& call) {
  EndLines(call, call.host.identity.ResetPassword(call.Text("code"), PasswordOf(call), call.now));
  return Json::object();
}

}  // namespace

void AddIdentity(Operator& host) {
  Router& router = host.router;
  router.Post("authorisation/session", OpenSession, Caller::Anyone);
  router.Post("identity/anonymous", SignUpGuest, Caller::Anyone);
  router.Post("identity/signUp", SignUp, Caller::Anyone);
  router.Post("identity/signIn", SignIn, Caller::Anyone);
  router.Post("identity/refresh", Refresh, Caller::Anyone);
  router.Post("identity/signOut", SignOut, Caller::Anyone);
  router.Get("identity/names/{provider}", Names, Caller::Anyone);

  router.Get("identity/account", Account, Caller::Account);
  router.Delete("identity/account", Delete, Caller::Account);
  router.Post("identity/link", Link, Caller::Account);
  router.Post("identity/unlink", Unlink, Caller::Account);
  router.Post("identity/reauthenticate", Reauthenticate, Caller::Account);
  router.Post("identity/changeEmail", ChangeEmail, Caller::Account);
  router.Post("identity/changePassword", ChangePassword, Caller::Account);
  router.Post("identity/sendVerification", SendVerification, Caller::Account);

  router.Get("identity/verifyEmail/{code}", VerifyEmail, Caller::Anyone);
  router.Post("identity/sendPasswordReset", SendPasswordReset, Caller::Anyone);
  router.Post("identity/resetPassword", ResetPassword, Caller::Anyone);
}
