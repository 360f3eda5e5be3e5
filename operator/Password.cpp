#include "operator/Password.h"

#include <sodium.h>

#include <new>

#include "operator/Message.h"

const std::string& SlowWork::Result(const std::string& name, std::function<std::string()> newWork) {
  if (const auto known = results.find(name); known != results.end()) return known->second;
  wanted = name;
  work = std::move(newWork);
  throw Wanted();
}

bool SlowWork::Run() {
  if (!work) return false;
  results[wanted] = work();
  work = nullptr;
  return true;
}

std::string Password::Hash(PasswordCost cost) const {
  if (text.size() < 6) throw Refusal(400, "The password needs at least 6 characters.");
  if (text.size() > 1000) throw Refusal(400, "The password is too long.");
  return slow.Result("hash", [text = text, sound = cost == PasswordCost::Sound] {
    std::string hash(crypto_pwhash_STRBYTES, '\0');
    const int failed = crypto_pwhash_str(
        hash.data(), text.data(), text.size(),
        sound ? crypto_pwhash_OPSLIMIT_INTERACTIVE : crypto_pwhash_OPSLIMIT_MIN,
        sound ? crypto_pwhash_MEMLIMIT_INTERACTIVE : static_cast<size_t>(crypto_pwhash_MEMLIMIT_MIN));
    if (failed) throw std::bad_alloc();
    return std::string(hash.c_str());
  });
}

bool Password::Fits(const std::string& hash) const {
  // Named by the hash: a password that changes meanwhile is looked at again.
  return slow.Result("fits " + hash, [text = text, hash] {
    const bool fits = crypto_pwhash_str_verify(hash.c_str(), text.data(), text.size()) == 0;
    return std::string(fits ? "yes" : "no");
  }) == "yes";
}
