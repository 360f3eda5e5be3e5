#include "battle/engine/rules/DeterministicRandom.h"

namespace {

constexpr int largest = INT32_MAX;

// Some seeds wrap around here, on every device alike.
int Difference(int a, int b) { return static_cast<int>(static_cast<uint32_t>(a) - static_cast<uint32_t>(b)); }

// The UTF-16 units of an UTF-8 text, one at a time.
class Utf16Units {
 public:
  explicit Utf16Units(std::string_view text) : text(text) {}

  std::optional<uint32_t> Next() {
    if (lowSurrogate) return std::exchange(lowSurrogate, 0);
    if (place >= text.size()) return std::nullopt;
    const uint32_t character = Character();
    if (character < 0x10000) return character;
    lowSurrogate = 0xDC00 + ((character - 0x10000) & 0x3FF);
    return 0xD800 + ((character - 0x10000) >> 10);
  }

 private:
  uint32_t Character() {
    const auto first = static_cast<uint8_t>(text[place++]);
    if (first < 0x80) return first;
    const int following = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    uint32_t character = first & (0x3F >> following);
    for (int i = 0; i < following && place < text.size(); i++)
      character = character << 6 | (text[place++] & 0x3F);
    return character;
  }

  std::string_view text;
  size_t place = 0;
  uint32_t lowSurrogate = 0;
};

}  // namespace

int DeterministicHash::GetDeterministicHashCode(std::string_view text) {
  uint32_t even = 0x15051505, odd = 0x15051505;
  Utf16Units units(text);
  while (const auto unit = units.Next()) {
    even = (even * 33) ^ *unit;
    const auto next = units.Next();
    if (!next) break;
    odd = (odd * 33) ^ *next;
  }
  return static_cast<int>(even + odd * 0x5D588B65u);
}

DeterministicRandom::DeterministicRandom(int seed) {
  constexpr int start = 161803398;
  int previous = start - (seed == INT32_MIN ? largest : std::abs(seed));
  state[55] = previous;
  int next = 1;
  for (int i = 1; i < 55; i++) {
    const int place = 21 * i % 55;
    state[place] = next;
    next = previous - next;
    if (next < 0) next += largest;
    previous = state[place];
  }
  for (int round = 0; round < 4; round++) {
    for (int i = 1; i < 56; i++) {
      state[i] = Difference(state[i], state[1 + (i + 30) % 55]);
      if (state[i] < 0) state[i] += largest;
    }
  }
}

int DeterministicRandom::RawSample() {
  inext = inext == 55 ? 1 : inext + 1;
  inextp = inextp == 55 ? 1 : inextp + 1;
  int sample = Difference(state[inext], state[inextp]);
  if (sample == largest) sample--;
  if (sample < 0) sample += largest;
  return state[inext] = sample;
}

int DeterministicRandom::Next(int maxValue) { return static_cast<int>(Sample() * maxValue); }

int DeterministicRandom::Next(int minValue, int maxValue) {
  const int64_t range = static_cast<int64_t>(maxValue) - minValue;
  if (range <= largest)
    return static_cast<int>(static_cast<int64_t>(Sample() * static_cast<double>(range)) + minValue);
  double sample = RawSample();
  if (RawSample() % 2 == 0) sample = -sample;
  const double share = (sample + (largest - 1)) / (2.0 * (largest - 1) + 1);
  return static_cast<int>(static_cast<int64_t>(share * static_cast<double>(range)) + minValue);
}
