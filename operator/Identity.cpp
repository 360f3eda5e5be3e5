#include "operator/Identity.h"

#include <algorithm>

#include "engine/data/Files.h"
#include "operator/Limits.h"
#include "operator/Message.h"
#include "operator/Store.h"
#include "operator/Texts.h"

namespace {

constexpr int64_t second = 1000, minute = 60 * second, hour = 60 * minute, day = 24 * hour;
constexpr int64_t idTokenLife = hour;
constexpr int64_t refreshTokenLife = 10 * 365 * day;  // a new start would look like the loss of all cards
constexpr int64_t mailedCodeLife = day;
constexpr int64_t proofLife = 5 * minute;
constexpr const char *verification = "identity/verifyEmail/", *newPassword = "identity/resetPassword/";
constexpr const char* manyMails =
    "We've sent you several e-mails already. Look in the spam, too, or wait an hour.";

Refusal Refuse(const char* message) { return {400, message}; }

std::string LowerCase(std::string text) {
  std::transform(text.begin(), text.end(), text.begin(), [](unsigned char c) { return std::tolower(c); });
  return text;
}

std::string CheckedEmail(const std::string& email) {
  const size_t at = email.find('@');
  const bool isAddress = at != email.npos && at > 0 && email.find('.', at) != email.npos &&
                         email.find('@', at + 1) == email.npos && email.back() != '.' &&
                         email.size() <= 254 &&
                         std::none_of(email.begin(), email.end(), [](unsigned char c) { return c <= ' '; });
  if (!isAddress) throw Refuse("This is not an e-mail address.");
  return LowerCase(email);
}

void CheckProvider(const std::string& provider) {
  if (provider != "google" && provider != "apple") throw BadRequest("Unknown provider");
}

void RequireProof(const Token& proof, int64_t now) {
  if (now - proof.authenticated > proofLife) throw Refuse("Please sign in again first.");
}

}  // namespace

Identity::Identity(Store& store, const Texts& texts, Tokens& tokens, std::filesystem::path outbox,
                   PasswordCost cost)
    : store(store), texts(texts), tokens(tokens), outbox(std::move(outbox)), cost(cost) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS account (
      uid TEXT PRIMARY KEY, email TEXT UNIQUE, verified INTEGER NOT NULL DEFAULT 0, password TEXT,
      created INTEGER NOT NULL);
    CREATE TABLE IF NOT EXISTS provider (
      kind TEXT NOT NULL, name TEXT NOT NULL COLLATE NOCASE, uid TEXT NOT NULL
        REFERENCES account (uid) ON DELETE CASCADE,
      PRIMARY KEY (kind, name), UNIQUE (uid, kind));
    CREATE TABLE IF NOT EXISTS mail (
      id INTEGER PRIMARY KEY, recipient TEXT NOT NULL, subject TEXT NOT NULL, text TEXT NOT NULL,
      sent INTEGER NOT NULL))");
  store.DefineColumn("provider", "device", "TEXT NOT NULL DEFAULT ''");  // the hash of its secret
  store.DefineColumn("provider", "ended", "INTEGER NOT NULL DEFAULT 0");
  store.DefineColumn("account", "newEmail", "TEXT");  // that waits to be confirmed
  store.Define("CREATE INDEX IF NOT EXISTS mailByRecipient ON mail (recipient, sent)");
  lastSent = store.Value<int64_t>("SELECT max(id) FROM mail").value_or(0);
}

std::string Identity::Create(int64_t now) {
  const std::string uid = RandomText(21);
  store.Run("INSERT INTO account (uid, created) VALUES (?, ?)", uid, now);
  return uid;
}

Json Identity::SignedIn(const std::string& uid, int64_t now) {
  return Proven({uid, now, {}, RandomText(12)}, now);
}

// The sign-in stays the same one, so that signing out ends all of it.
Json Identity::Proven(Token proof, int64_t now) {
  proof.authenticated = now;
  return AnswerWith(proof, NewRefreshToken(proof, now), now);
}

std::string Identity::NewRefreshToken(const Token& proof, int64_t now) {
  return tokens.Issue(TokenKind::Refresh, proof, now,
                      IsGuest(proof.uid) ? Tokens::forever : refreshTokenLife);
}

bool Identity::IsGuest(const std::string& uid) {
  return !store.Has(
      "SELECT 1 FROM account WHERE uid = ?1 AND (password NOT NULL OR "
      "EXISTS (SELECT 1 FROM provider WHERE uid = ?1))",
      uid);
}

bool Identity::IsTrusted(const std::string& uid) {
  return store.Has(
      "SELECT 1 FROM account WHERE uid = ?1 AND (verified OR EXISTS (SELECT 1 FROM provider WHERE uid = ?1))",
      uid);
}

Json Identity::AnswerWith(const Token& proof, const std::string& refreshToken, int64_t now) {
  Json answer = Account(proof.uid);
  answer["idToken"] = tokens.Issue(TokenKind::Id, proof, now, idTokenLife);
  answer["refreshToken"] = refreshToken;
  answer["expiresIn"] = idTokenLife / second;
  return answer;
}

Json Identity::Account(const std::string& uid) {
  Json account;
  store.Each(
      [&](SQLite::Statement& row) {
        account = {{"uid", uid},
                   {"email", row.getColumn(0).getString()},
                   {"emailVerified", row.getColumn(1).getInt() != 0},
                   {"newEmail", row.getColumn(3).getString()},
                   {"providers", Json::array()}};
        if (!row.isColumnNull(2))
          account["providers"].push_back({{"provider", "password"}, {"name", account["email"]}});
      },
      "SELECT ifnull(email, ''), verified, password, ifnull(newEmail, '') FROM account WHERE uid = ?", uid);
  if (account.is_null()) throw Refuse("This account no longer exists.");
  store.Each(
      [&](SQLite::Statement& row) {
        account["providers"].push_back(
            {{"provider", row.getColumn(0).getString()}, {"name", row.getColumn(1).getString()}});
      },
      "SELECT kind, name FROM provider WHERE uid = ? AND NOT ended ORDER BY kind", uid);
  account["isAnonymous"] = account["providers"].empty();
  return account;
}

Json Identity::SignUpGuest(int64_t now) { return SignedIn(Create(now), now); }

Json Identity::SignUp(const std::string& email, const Password& password, const std::string& locale,
                      int64_t now) {
  // Asked again because the answer got lost.
  const auto made = store.Value<std::string>(
      "SELECT uid FROM account WHERE email = ? AND password NOT NULL AND created > ?", CheckedEmail(email),
      now - hour);
  if (made && IsPassword(*made, password)) return SignedIn(*made, now);
  return Link({Create(now), now, {}, RandomText(12)}, email, password, locale, now);
}

Json Identity::SignIn(const std::string& email, const Password& password, int64_t now) {
  const auto uid = store.Value<std::string>("SELECT uid FROM account WHERE email = ? AND password NOT NULL",
                                            CheckedEmail(email));
  if (!uid) throw Refuse("There is no account with this e-mail address.");
  if (!IsPassword(*uid, password)) throw Refuse("The password is wrong.");
  return SignedIn(*uid, now);
}

Json Identity::SignInWith(const HostedAccount& hosted, int64_t now) {
  std::string uid = OwnerOf(hosted);
  if (uid.empty()) {
    uid = Create(now);
    AddProvider(uid, hosted);
  }
  return SignedIn(uid, now);
}

std::string Identity::OwnerOf(const HostedAccount& hosted) {
  CheckProvider(hosted.provider);
  const std::string device = Tokens::Hash(hosted.secret);
  // One that is older than the secrets goes to the first device that asks for it.
  store.Run("UPDATE provider SET device = ? WHERE kind = ? AND name = ? AND device = ''", device,
            hosted.provider, hosted.name);
  std::string uid, owner = device;
  bool hasEnded = false;
  store.Each(
      [&](SQLite::Statement& row) {
        uid = row.getColumn(0).getString();
        owner = row.getColumn(1).getString();
        hasEnded = row.getColumn(2).getInt() != 0;
      },
      "SELECT uid, device, ended FROM provider WHERE kind = ? AND name = ?", hosted.provider, hosted.name);
  if (owner != device) throw Refuse("This account belongs to another device.");
  if (hasEnded) throw Refuse("The password is new. Sign in with it, then link this account again.");
  return uid;
}

Json Identity::Refresh(const std::string& refreshToken, int64_t now) {
  const auto token = tokens.Find(TokenKind::Refresh, refreshToken, now);
  if (!token) {
    const bool isReplaced = tokens.Find(TokenKind::Replaced, refreshToken, now).has_value();
    throw Refusal(401, isReplaced ? "The password is new." : "Please sign in again first.", {}, 401);
  }
  tokens.Extend(TokenKind::Refresh, refreshToken, now + refreshTokenLife);
  return AnswerWith(*token, refreshToken, now);
}

void Identity::SignOut(const std::string& refreshToken, int64_t now) {
  if (const auto token = tokens.Find(TokenKind::Refresh, refreshToken, now)) {
    tokens.RevokeLogin(token->login);
    tokens.Revoke(TokenKind::Refresh, refreshToken);
  }
}

std::vector<std::string> Identity::NamesAt(const std::string& provider, const std::string& secret) {
  CheckProvider(provider);
  std::vector<std::string> names;
  store.Each([&](SQLite::Statement& row) { names.push_back(row.getColumn(0)); },
             "SELECT name FROM provider WHERE kind = ? AND device = ? ORDER BY name", provider,
             Tokens::Hash(secret));
  return names;
}

// A guest has nothing to prove it with but the account itself.
void Identity::RequireProofIfPossible(const Token& proof, int64_t now) {
  if (!IsGuest(proof.uid)) RequireProof(proof, now);
}

Json Identity::Link(const Token& proof, const std::string& email, const Password& password,
                    const std::string& locale, int64_t now) {
  const std::string newEmail = CheckedEmail(email), &uid = proof.uid;
  RequireFree(newEmail, uid);
  if (store.Has("SELECT 1 FROM account WHERE uid = ? AND password NOT NULL", uid)) {
    // Asked again because the answer got lost.
    if (Account(uid)["email"] == newEmail && IsPassword(uid, password)) return Proven(proof, now);
    throw Refuse("This player already has such an account.");
  }
  RequireProofIfPossible(proof, now);
  store.Run("UPDATE account SET password = ?, email = ?, verified = 0 WHERE uid = ?", password.Hash(cost),
            newEmail, uid);
  // Somebody else may have had mails sent there before its owner signs up.
  if (!HasManyMails(newEmail, verification, now)) SendVerification(proof, locale, now);
  return AnswerWith(proof, NewRefreshToken(proof, now), now);
}

Json Identity::LinkWith(const Token& proof, const HostedAccount& hosted, int64_t now) {
  store.Run("DELETE FROM provider WHERE uid = ? AND kind = ? AND ended", proof.uid, hosted.provider);
  if (OwnerOf(hosted) == proof.uid) return Proven(proof, now);  // asked again
  RequireProofIfPossible(proof, now);
  AddProvider(proof.uid, hosted);
  return AnswerWith(proof, NewRefreshToken(proof, now), now);
}

Json Identity::Unlink(const Token& proof, const std::string& provider, int64_t now) {
  const std::string& uid = proof.uid;
  RequireProofIfPossible(proof, now);
  const Json account = Account(uid);
  const auto isThis = [&](const Json& one) { return one["provider"] == provider; };
  if (std::ranges::none_of(account["providers"], isThis)) return account;
  if (account["providers"].size() < 2) throw Refuse("An account must keep one way to sign in.");
  if (provider == "password") {
    store.Run("UPDATE account SET password = NULL WHERE uid = ?", uid);
  } else {
    CheckProvider(provider);
    store.Run("DELETE FROM provider WHERE uid = ? AND kind = ?", uid, provider);
  }
  return Account(uid);
}

Json Identity::Reauthenticate(const Token& proof, const Password& password, int64_t now) {
  if (!IsPassword(proof.uid, password)) throw Refuse("The password is wrong.");
  return Proven(proof, now);
}

Json Identity::ReauthenticateWith(const Token& proof, const HostedAccount& hosted, int64_t now) {
  if (OwnerOf(hosted) != proof.uid) throw Refuse("This is another account.");
  return Proven(proof, now);
}

void Identity::ChangeEmail(const Token& proof, const std::string& email, const std::string& locale,
                           int64_t now) {
  RequireProof(proof, now);
  RequirePassword(proof.uid);
  const std::string newEmail = CheckedEmail(email);
  RequireFree(newEmail, proof.uid);
  // Back to the present one: nothing waits any more.
  store.Run("UPDATE account SET newEmail = nullif(?, email) WHERE uid = ?", newEmail, proof.uid);
  if (!HasManyMails(newEmail, verification, now)) SendVerification(proof, locale, now);
}

Json Identity::ChangePassword(const Token& proof, const Password& password, int64_t now) {
  RequireProof(proof, now);
  RequirePassword(proof.uid);
  store.Run("UPDATE account SET password = ? WHERE uid = ?", password.Hash(cost), proof.uid);
  tokens.ReplaceOthers(proof);
  return Proven(proof, now);
}

void Identity::Delete(const Token& proof, int64_t now) {
  RequireProofIfPossible(proof, now);
  tokens.RevokeAll(proof.uid);
  store.Run("DELETE FROM account WHERE uid = ?", proof.uid);
}

void Identity::SendVerification(const Token& proof, const std::string& locale, int64_t now) {
  const auto email =
      store.Value<std::string>("SELECT ifnull(newEmail, email) FROM account WHERE uid = ?", proof.uid);
  if (!email) throw Refuse("This account has no e-mail address.");
  if (HasManyMails(*email, verification, now)) throw Refuse(manyMails);
  const std::string code =
      tokens.Issue(TokenKind::VerifyEmail, {proof.uid, now, *email, proof.login}, now, mailedCodeLife);
  Write({*email, "Confirm your e-mail address", verification + code}, locale, now);
}

std::string Identity::VerifyEmail(const std::string& code, int64_t now) {
  const auto token = tokens.Find(TokenKind::VerifyEmail, code, now);
  if (!token) throw Refuse("This link is no longer valid.");
  const std::string &uid = token->uid, &email = token->detail;
  RequireFree(email, uid);
  // Neither the present address nor the new one: the player has decided otherwise since.
  if (!store.Run(R"(UPDATE account SET email = ?1, verified = 1, newEmail = nullif(newEmail, ?1)
                    WHERE uid = ?2 AND ?1 IN (email, newEmail))",
                 email, uid))
    throw Refuse("This link is no longer valid.");
  return uid;
}

bool Identity::HasNewEmail(const std::string& uid) {
  return store.Has("SELECT 1 FROM account WHERE uid = ? AND newEmail NOT NULL", uid);
}

void Identity::SendPasswordReset(const std::string& email, const std::string& locale, int64_t now) {
  const std::string recipient = CheckedEmail(email);
  const auto uid = store.Value<std::string>("SELECT uid FROM account WHERE email = ?", recipient);
  if (!uid) throw Refuse("There is no account with this e-mail address.");
  if (HasManyMails(recipient, newPassword, now)) throw Refuse(manyMails);
  // It replaces the present password only.
  const std::string code =
      tokens.Issue(TokenKind::ResetPassword, {*uid, now, recipient, HashOf(*uid)}, now, mailedCodeLife);
  Write({recipient, "Choose a new password", newPassword + code}, locale, now);
}

std::string Identity::ResetPassword(const std::string& code, const Password& password, int64_t now) {
  const auto token = tokens.Find(TokenKind::ResetPassword, code, now);
  if (!token) throw Refuse("This link is no longer valid.");
  if (token->login != HashOf(token->uid)) {
    if (IsPassword(token->uid, password)) return token->uid;  // asked again because the answer got lost
    throw Refuse("This link is no longer valid.");
  }
  const std::string hash = password.Hash(cost);
  // Whoever reads the address's mail has shown that it is theirs. Any other way in may be that of somebody
  // who signed up with it, or knew the password. Owners are told to link theirs again.
  store.Run("UPDATE provider SET ended = 1 WHERE uid = ?", token->uid);
  if (!store.Run("UPDATE account SET password = ?, verified = 1, newEmail = NULL WHERE uid = ? AND email = ?",
                 hash, token->uid, token->detail))
    throw Refuse("This link is no longer valid.");
  tokens.ReplaceOthers(*token);
  return token->uid;
}

std::string Identity::HashOf(const std::string& uid) {
  return store.Value<std::string>("SELECT ifnull(password, '') FROM account WHERE uid = ?", uid).value_or("");
}

bool Identity::IsPassword(const std::string& uid, const Password& password) {
  const std::string hash = HashOf(uid);
  return !hash.empty() && password.Fits(hash);
}

// Who signs in in another way has no use for an address or a password of its own.
void Identity::RequirePassword(const std::string& uid) {
  if (HashOf(uid).empty()) throw Refuse("This account has no e-mail address.");
}

void Identity::RequireFree(const std::string& email, const std::string& uid) {
  if (store.Has("SELECT 1 FROM account WHERE email = ? AND uid <> ?", email, uid))
    throw Refuse("This e-mail address already has an account.");
}

void Identity::AddProvider(const std::string& uid, const HostedAccount& hosted) {
  const auto& [provider, name, secret] = hosted;
  if (name.empty() || name.size() > 60) throw Refuse("This is not a name.");
  if (store.Has("SELECT 1 FROM provider WHERE kind = ? AND name = ?", provider, name))
    throw Refuse("This account is already linked to another player.");
  if (store.Has("SELECT 1 FROM provider WHERE kind = ? AND uid = ?", provider, uid))
    throw Refuse("This player already has such an account.");
  store.Run("INSERT INTO provider (kind, name, device, uid) VALUES (?, ?, ?, ?)", provider, name,
            Tokens::Hash(secret), uid);
}

// Somebody else may ask for them: an address gets no more than a few of a kind.
bool Identity::HasManyMails(const std::string& recipient, const char* link, int64_t now) {
  return store.Value<int>(
             "SELECT count(*) FROM mail WHERE recipient = ? AND sent BETWEEN ? AND ? AND instr(text, ?)",
             recipient, now - hour, now, link) >= limits::mailsAnHour;
}

void Identity::Write(const Mail& mail, const std::string& locale, int64_t now) {
  store.Run("INSERT INTO mail (recipient, subject, text, sent) VALUES (?, ?, ?, ?)", mail.recipient,
            texts.Find("LK_" + mail.subject, locale), address + mail.link + "?locale=" + locale, now);
  store.Run("DELETE FROM mail WHERE sent < ?", now - mailedCodeLife);  // no longer good for anything
}

void Identity::SendMails() {
  store.Each(
      [&](SQLite::Statement& row) {
        lastSent = row.getColumn(0).getInt64();
        const Mail mail{row.getColumn(1), row.getColumn(2), row.getColumn(3)};
        if (!outbox.empty())
          WriteFile(outbox / (std::to_string(lastSent) + ".txt"),
                    "To: " + mail.recipient + "\nSubject: " + mail.subject + "\n\n" + mail.link + "\n");
        if (mailed) mailed(mail);
      },
      "SELECT id, recipient, subject, text FROM mail WHERE id > ? ORDER BY id", lastSent);
}
