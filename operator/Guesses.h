#pragma once
#include <cstdint>
#include <string>
#include <unordered_map>

// How often somebody has tried a password lately. Who tries again and again has to wait, and nobody else.
class Guesses {
 public:
  // Before a password is looked at. `whose` is an account or a line; refuses when they have used up `most`
  // tries, of which one comes back each `pause` milliseconds.
  void Add(const std::string& whose, int most, int64_t pause, int64_t now);
  // It was right.
  void Forget(const std::string& whose);

 private:
  struct Tries {
    int count = 0;
    int64_t since = 0;  // when one came back last
  };
  std::unordered_map<std::string, Tries> tries;
};
