#pragma once
#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "operator/Tokens.h"

class Store;

// Accounts and signing in: guests, e-mail and password, and Google and Apple as accounts chosen by name.
// Answers that sign somebody in hold the account with "idToken", "refreshToken" and "expiresIn" (seconds).
// The messages of its refusals are the ends of localisation keys "LK_Firebase_...".
class Identity {
 public:
  enum class PasswordCost { Sound, Least };  // Least is for tests, where nothing is protected

  Identity(Store& store, Tokens& tokens, std::filesystem::path outbox, PasswordCost cost);

  Json SignUpGuest(int64_t now);
  Json SignUp(const std::string& email, const std::string& password, int64_t now);
  Json SignIn(const std::string& email, const std::string& password, int64_t now);
  // Makes the account on first use.
  Json SignInWith(const std::string& provider, const std::string& name, int64_t now);
  Json Refresh(const std::string& refreshToken, int64_t now);
  std::vector<std::string> NamesAt(const std::string& provider);

  Json Account(const std::string& uid);
  Json Link(const std::string& uid, const std::string& email, const std::string& password, int64_t now);
  Json LinkWith(const std::string& uid, const std::string& provider, const std::string& name, int64_t now);
  Json Unlink(const std::string& uid, const std::string& provider);
  // Proves again who is playing. What follows a sign-in of the last five minutes needs no proof.
  Json Reauthenticate(const std::string& uid, const std::string& password, int64_t now);
  Json ReauthenticateWith(const std::string& uid, const std::string& provider, const std::string& name,
                          int64_t now);
  // The address changes once the player opens the link in the mail.
  void ChangeEmail(const Token& proof, const std::string& email, int64_t now);
  Json ChangePassword(const Token& proof, const std::string& password, int64_t now);
  void Delete(const Token& proof, int64_t now);

  void SendVerification(const std::string& uid, int64_t now);
  // Returns the account.
  std::string VerifyEmail(const std::string& code, int64_t now);
  void SendPasswordReset(const std::string& email, int64_t now);
  void ResetPassword(const std::string& code, const std::string& password, int64_t now);

 private:
  Store& store;
  Tokens& tokens;
  const std::filesystem::path outbox;
  const PasswordCost cost;

  std::string Create(int64_t now);
  Json SignedIn(const std::string& uid, int64_t now);
  Json AnswerWith(const Token& proof, const std::string& refreshToken, int64_t now);
  std::string HashPassword(const std::string& password) const;
  bool IsPassword(const std::string& uid, const std::string& password);
  void SetEmail(const std::string& uid, const std::string& email, bool verified);
  void RequireFree(const std::string& email, const std::string& uid = {});
  void AddProvider(const std::string& uid, const std::string& provider, const std::string& name);
  void Send(const std::string& email, const std::string& subject, const std::string& text, int64_t now);
};
