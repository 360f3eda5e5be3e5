#pragma once
#include <deque>
#include <future>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Json.h"

// Reads what the operator pushes, in the order in which it came. A thread reads large events, so that no
// frame waits for them.
class EventReader {
 public:
  // Returns those that are ready; what is no JSON is left out.
  std::vector<Json> Read(std::vector<std::string> arrived);

 private:
  std::deque<std::future<std::optional<Json>>> events;
};
