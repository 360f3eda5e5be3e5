#include "services/EventReader.h"

#include "engine/core/World.h"

std::vector<Json> EventReader::Read(std::vector<std::string> arrived) {
  constexpr size_t large = 20'000;  // bytes; less is read sooner than a thread begins
  for (std::string& text : arrived) {
    const auto when = text.size() > large ? std::launch::async : std::launch::deferred;
    events.push_back(std::async(when, [text = std::move(text)] { return TryParseJson(text); }));
  }
  // Time that is driven by hand may run far ahead of a thread.
  const auto waits = [this] {
    return !World::Current().clock.DrivenByHand() &&
           events.front().wait_for(std::chrono::seconds(0)) == std::future_status::timeout;
  };
  std::vector<Json> read;
  for (; !events.empty() && !waits(); events.pop_front())
    if (auto event = events.front().get()) read.push_back(std::move(*event));
  return read;
}
