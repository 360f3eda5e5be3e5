#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "operator/Password.h"
#include "operator/Tokens.h"

class Store;
class Texts;

// An account of Google or Apple, as this operator has them: it belongs to the device that made it, which
// keeps a secret for all of its own.
struct HostedAccount {
  std::string provider, name, secret;
};

struct Mail {
  std::string recipient, subject, link;
};

// Accounts and signing in: guests, e-mail and password, and Google and Apple.
// Answers that sign somebody in hold the account with "idToken", "refreshToken" and "expiresIn" (seconds).
// The messages of its refusals are the ends of localisation keys "LK_Firebase_...". Mails are written in the
// language of the `locale`, as are the pages behind their links.
class Identity {
 public:
  Identity(Store& store, const Texts& texts, Tokens& tokens, std::filesystem::path outbox, PasswordCost cost);
  std::string address = "http://operator.local/";  // the operator's own, which links in mails lead to

  Json SignUpGuest(int64_t now);
  Json SignUp(const std::string& email, const Password& password, const std::string& locale, int64_t now);
  Json SignIn(const std::string& email, const Password& password, int64_t now);
  // Makes the account on first use.
  Json SignInWith(const HostedAccount& hosted, int64_t now);
  // Use lets the refresh token last longer. A guest's lasts for ever, as it is the only key to the account.
  Json Refresh(const std::string& refreshToken, int64_t now);
  // Ends all that came of the sign-in.
  void SignOut(const std::string& refreshToken, int64_t now);
  // Of a device.
  std::vector<std::string> NamesAt(const std::string& provider, const std::string& secret);

  Json Account(const std::string& uid);
  bool IsGuest(const std::string& uid);  // nobody can sign in to it again
  // Google and Apple vouch for the address; others have to confirm it.
  bool IsTrusted(const std::string& uid);
  // Another way to sign in. Whoever has one already must have proved lately who is playing.
  Json Link(const Token& proof, const std::string& email, const Password& password, const std::string& locale,
            int64_t now);
  Json LinkWith(const Token& proof, const HostedAccount& hosted, int64_t now);
  Json Unlink(const Token& proof, const std::string& provider, int64_t now);
  // Proves again who is playing. What follows a sign-in of the last five minutes needs no proof.
  Json Reauthenticate(const Token& proof, const Password& password, int64_t now);
  Json ReauthenticateWith(const Token& proof, const HostedAccount& hosted, int64_t now);
  // The address changes once the player opens the link in the mail. Until then it is the account's
  // "newEmail".
  void ChangeEmail(const Token& proof, const std::string& email, const std::string& locale, int64_t now);
  Json ChangePassword(const Token& proof, const Password& password, int64_t now);
  void Delete(const Token& proof, int64_t now);

  // To the new address, while one waits.
  void SendVerification(const Token& proof, const std::string& locale, int64_t now);
  // Returns the account. A link that is opened again says the same again.
  std::string VerifyEmail(const std::string& code, int64_t now);
  bool HasNewEmail(const std::string& uid);  // that waits to be confirmed
  void SendPasswordReset(const std::string& email, const std::string& locale, int64_t now);
  std::string ResetPassword(const std::string& code, const Password& password, int64_t now);
  // Those that were written since. A request that is refused after all has written none.
  void SendMails();
  std::function<void(const Mail&)> mailed;  // as the players' devices hear of it

 private:
  Store& store;
  const Texts& texts;
  Tokens& tokens;
  const std::filesystem::path outbox;
  const PasswordCost cost;
  int64_t lastSent;  // mail

  std::string Create(int64_t now);
  Json SignedIn(const std::string& uid, int64_t now);
  Json AnswerWith(const Token& proof, const std::string& refreshToken, int64_t now);
  Json Proven(Token proof, int64_t now);
  std::string NewRefreshToken(const Token& proof, int64_t now);
  void RequireProofIfPossible(const Token& proof, int64_t now);
  std::string HashOf(const std::string& uid);  // of the password; empty without one
  bool IsPassword(const std::string& uid, const Password& password);
  void RequirePassword(const std::string& uid);
  void RequireFree(const std::string& email, const std::string& uid = {});
  // Empty when there is no such account yet; refuses that of another device.
  std::string OwnerOf(const HostedAccount& hosted);
  void AddProvider(const std::string& uid, const HostedAccount& hosted);
  bool HasManyMails(const std::string& recipient, const char* link, int64_t now);
  void Write(const Mail& mail, const std::string& locale, int64_t now);
};
