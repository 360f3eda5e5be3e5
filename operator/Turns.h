#pragma once
#include <map>
#include <string>

// A queue of queues, of which each has its turn, however much it holds.
template <class Queue>
class Turns {
 public:
  bool IsEmpty() const { return queues.empty(); }
  Queue& Of(const std::string& whose) { return queues[whose]; }  // to add something
  auto Take() {
    auto next = queues.upper_bound(last);
    if (next == queues.end()) next = queues.begin();
    last = next->first;
    auto first = next->second.Take();
    if (next->second.IsEmpty()) queues.erase(next);
    return first;
  }

 private:
  std::map<std::string, Queue> queues;
  std::string last;  // whose turn it was
};
