#pragma once

// Both devices of a live match draw the same values without exchanging them: a fixed hash of facts that both
// know seeds a fixed generator. Neither may ever change.

struct DeterministicHash {
  static int GetDeterministicHashCode(std::string_view text);
};

// Knuth's subtractive generator.
class DeterministicRandom {
 public:
  explicit DeterministicRandom(int seed);

  int Next(int maxValue);                // 0 to below maxValue
  int Next(int minValue, int maxValue);  // minValue to below maxValue

 private:
  int RawSample();
  double Sample() { return RawSample() * (1.0 / INT32_MAX); }

  std::array<int, 56> state{};  // the first is never used
  int inext = 0;
  int inextp = 21;
};
