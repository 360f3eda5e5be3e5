#pragma once
#include <cstdint>
#include <mutex>
#include <string>
#include <unordered_map>

#include "operator/Message.h"

struct Limit;

// How much everybody has taken lately of what there isn't for all without end. Whoever takes too much has to
// wait, and nobody else. All functions may be called from any thread.
class Shares {
 public:
  // `whose` is an account or an address. Refuses when they have used up theirs.
  void Check(const Limit& limit, const std::string& whose, int64_t now) const;
  void Try(const Limit& limit, const std::string& whose, int64_t now);  // takes one, too
  bool IsUsedUp(const Limit& limit, const std::string& whose, int64_t now) const;
  // What hasn't come back yet.
  double Taken(const Limit& limit, const std::string& whose, int64_t now) const;
  // Never refuses: whoever takes more than is left waits the longer.
  void Take(const Limit& limit, const std::string& whose, int64_t now, double amount = 1);
  // One that wasn't to count: the password was right.
  void GiveBack(const Limit& limit, const std::string& whose);

 private:
  struct Account {
    double taken = 0;
    int64_t since = 0;  // when it was so much
    int64_t ends = 0;   // when all has come back
  };
  mutable std::mutex mutex;
  std::unordered_map<std::string, Account> accounts;
  size_t mostKept = 10'000;  // until those that have ended are looked for again

  static double StillTaken(const Limit& limit, const Account& account, int64_t now);
};

// Of what has to be refused until some has come back. Games ask again by themselves, and nobody loses
// anything.
Refusal AskLater();

// By this thread, ever. Waiting doesn't count, so a busy machine costs nobody their share.
double SecondsWorked();
