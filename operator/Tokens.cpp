#include "operator/Tokens.h"

#include <sodium.h>

#include <array>
#include <stdexcept>
#include <vector>

#include "operator/Store.h"

std::string Tokens::Hash(const std::string& text) {
  std::array<unsigned char, 32> hash;
  crypto_generichash(hash.data(), hash.size(), reinterpret_cast<const unsigned char*>(text.data()),
                     text.size(), nullptr, 0);
  std::array<char, 65> hex;
  return sodium_bin2hex(hex.data(), hex.size(), hash.data(), hash.size());
}

std::string RandomText(size_t bytes) {
  std::vector<unsigned char> random(bytes);
  randombytes_buf(random.data(), random.size());
  std::vector<char> text(sodium_base64_ENCODED_LEN(bytes, sodium_base64_VARIANT_URLSAFE_NO_PADDING));
  return sodium_bin2base64(text.data(), text.size(), random.data(), random.size(),
                           sodium_base64_VARIANT_URLSAFE_NO_PADDING);
}

Tokens::Tokens(Store& store) : store(store) {
  if (sodium_init() < 0) throw std::runtime_error("libsodium can't start");
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS token (
      hash TEXT PRIMARY KEY, kind INTEGER NOT NULL, uid TEXT NOT NULL, authenticated INTEGER NOT NULL,
      detail TEXT NOT NULL, ends INTEGER NOT NULL) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS tokenByEnd ON token (ends);
    CREATE INDEX IF NOT EXISTS tokenByAccount ON token (uid))");
  store.DefineColumn("token", "login", "TEXT NOT NULL DEFAULT ''");
  store.Define("CREATE INDEX IF NOT EXISTS tokenByLogin ON token (login)");
}

std::string Tokens::Issue(TokenKind kind, const Token& token, int64_t now, int64_t lifetime) {
  store.Run("DELETE FROM token WHERE ends <= ?", now);
  const std::string text = RandomText(32);
  store.Run("INSERT INTO token VALUES (?, ?, ?, ?, ?, ?, ?)", Hash(text), static_cast<int>(kind), token.uid,
            token.authenticated, token.detail, lifetime == forever ? forever : now + lifetime, token.login);
  return text;
}

std::optional<Token> Tokens::Find(TokenKind kind, const std::string& text, int64_t now) {
  std::optional<Token> found;
  store.Each(
      [&](SQLite::Statement& row) {
        found = Token{row.getColumn(0), row.getColumn(1).getInt64(), row.getColumn(2), row.getColumn(3)};
      },
      "SELECT uid, authenticated, detail, login FROM token WHERE hash = ? AND kind = ? AND ends > ?",
      Hash(text), static_cast<int>(kind), now);
  return found;
}

void Tokens::Revoke(TokenKind kind, const std::string& text) {
  store.Run("DELETE FROM token WHERE hash = ? AND kind = ?", Hash(text), static_cast<int>(kind));
}

void Tokens::Extend(TokenKind kind, const std::string& text, int64_t ends) {
  store.Run("UPDATE token SET ends = ? WHERE hash = ? AND kind = ? AND ends < ?", ends, Hash(text),
            static_cast<int>(kind), ends);
}

void Tokens::RevokeLogin(const std::string& login) {
  if (!login.empty())
    store.Run("DELETE FROM token WHERE login = ? AND kind <> ?", login,
              static_cast<int>(TokenKind::VerifyEmail));
}

void Tokens::RevokeAll(const std::string& uid) { store.Run("DELETE FROM token WHERE uid = ?", uid); }

void Tokens::ReplaceOthers(const Token& proof) {
  store.Run("UPDATE token SET kind = ? WHERE uid = ? AND (login <> ? OR (authenticated <> ? AND kind <> ?))",
            static_cast<int>(TokenKind::Replaced), proof.uid, proof.login, proof.authenticated,
            static_cast<int>(TokenKind::VerifyEmail));
}
