#pragma once
#include <cstdint>
#include <string>

// Keys that need no asking: nobody else makes the same, and they sort by the time they were made at.
class PushKeys {
 public:
  std::string Next(int64_t now);

 private:
  int64_t last = 0;
  std::string random;
};
