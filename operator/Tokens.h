#pragma once
#include <cstdint>
#include <limits>
#include <optional>
#include <string>

class Store;

enum class TokenKind {
  Id = 1,
  Refresh = 2,
  Session = 3,
  VerifyEmail = 4,
  ResetPassword = 5,
  Replaced = 6,  // any of them, by a new password: opens nothing, but its game can be told why
};

struct Token {
  std::string uid;
  int64_t authenticated = 0;  // when the player last proved who they are, epoch milliseconds
  std::string detail;         // what the token was made for, such as the e-mail address to verify
  std::string login = {};     // the sign-in that it comes from
};

// Random tokens with an end. The store holds only their hashes, so a stolen file signs nobody in.
class Tokens {
 public:
  explicit Tokens(Store& store);

  static std::string Hash(const std::string& text);

  static constexpr int64_t forever = std::numeric_limits<int64_t>::max();
  std::string Issue(TokenKind kind, const Token& token, int64_t now, int64_t lifetime);
  std::optional<Token> Find(TokenKind kind, const std::string& text, int64_t now);
  // Lets it last longer; it never gets shorter.
  void Extend(TokenKind kind, const std::string& text, int64_t ends);
  void Revoke(TokenKind kind, const std::string& text);
  // All that a sign-in led to, as after signing out; but for the mail that it has asked for.
  void RevokeLogin(const std::string& login);
  // All of an account's tokens, as when it is deleted.
  void RevokeAll(const std::string& uid);
  // All of an account's tokens are `Replaced`, but for those of this very proof: its player may ask again
  // when the answer gets lost. The mail that this sign-in has asked for stays good, too.
  void ReplaceOthers(const Token& proof);

 private:
  Store& store;
};

// Letters, digits, "-" and "_", impossible to guess.
std::string RandomText(size_t bytes);
