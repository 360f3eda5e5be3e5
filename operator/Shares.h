#pragma once
#include <cstdint>
#include <string>
#include <unordered_map>

// How much somebody has taken lately of what there isn't for all without end: tries at a password, the
// operator's time, its disk. Whoever takes too much has to wait, and nobody else.
class Shares {
 public:
  // `whose` is an account or a line; refuses when they have used up `most`, of which one comes back each
  // `pause` milliseconds. Who takes more than is left waits the longer.
  void Add(const std::string& whose, int64_t most, int64_t pause, int64_t now, int64_t amount = 1);
  // Of the time of a thread that serves all: everybody has a twentieth, and a quarter of a second at once.
  // With 0 it only refuses whoever has used that up.
  void AddTime(const std::string& account, int64_t microseconds, int64_t now);
  // The password was right.
  void Forget(const std::string& whose);

 private:
  struct Taken {
    int64_t count = 0;
    int64_t since = 0;  // when one came back last
  };
  std::unordered_map<std::string, Taken> taken;
  size_t mostKept = 10'000;  // until old ones are looked for again
};

// By this thread, ever. Waiting doesn't count.
int64_t MicrosecondsWorked();
