#pragma once
#include <cstdint>
#include <string>
#include <unordered_map>

#include "operator/Message.h"

// How much everybody has taken lately of what there isn't for all without end: tries at a password, the
// operator's time, its disk. Whoever takes too much has to wait, and nobody else.
class Shares {
 public:
  struct Size {
    double most;  // at once
    double back;  // comes back each second
  };

  // `whose` is an account or an address. Refuses when they have used up theirs.
  void Check(const std::string& whose, Size size, int64_t now) const;
  void Try(const std::string& whose, Size size, int64_t now);  // takes one, too
  bool IsUsedUp(const std::string& whose, Size size, int64_t now) const;
  // What hasn't come back yet.
  double Taken(const std::string& whose, Size size, int64_t now) const;
  // Never refuses: whoever takes more than is left waits the longer.
  void Take(const std::string& whose, Size size, int64_t now, double amount);
  // The password was right.
  void Forget(const std::string& whose);

 private:
  struct Account {
    double taken = 0;
    int64_t since = 0;  // when it was so much
  };
  std::unordered_map<std::string, Account> accounts;
  size_t mostKept = 10'000;  // until old ones are looked for again
};

// Of what has to be refused until some has come back. Games ask again by themselves, and nobody loses
// anything.
Refusal AskLater();

// Of a thread that serves all, in seconds. An evening of play takes it a tenth of one.
inline constexpr Shares::Size timeOfOne{.most = 0.25, .back = 0.05};
// By this thread, ever. Waiting doesn't count, so a busy machine costs nobody their share.
double SecondsWorked();
