#include "services/UniqueId.h"

#include <fmt/format.h>

#include "engine/data/Random.h"

std::string UniqueId() {
  static Random
      random;  // not the game's own source of chance: two games with the same seed need different ids
  return fmt::format("{:016x}{:016x}", random.Index(SIZE_MAX), random.Index(SIZE_MAX));
}
