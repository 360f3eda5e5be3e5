#include "services/PushKeys.h"

#include "engine/data/Random.h"

namespace {
// In the order in which the database sorts them.
constexpr char letters[] = "-0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ_abcdefghijklmnopqrstuvwxyz";
constexpr size_t timeLength = 8, randomLength = 12;
}  // namespace

std::string PushKeys::Next(int64_t now) {
  if (now > last || random.empty()) {
    last = now;
    random.assign(randomLength, '\0');
    // Not the game's own source of chance: two games with the same seed must not make the same keys.
    static Random chance;
    for (char& digit : random) digit = static_cast<char>(chance.Index(64));
  } else {
    // Two in one moment: the second is one more than the first.
    for (size_t i = randomLength; i-- > 0;) {
      if (++random[i] < 64) break;
      random[i] = 0;
    }
  }
  std::string key(timeLength + randomLength, ' ');
  int64_t time = last;
  for (size_t i = timeLength; i-- > 0; time /= 64) key[i] = letters[time % 64];
  for (size_t i = 0; i < randomLength; ++i) key[timeLength + i] = letters[static_cast<size_t>(random[i])];
  return key;
}
