#pragma once
#include <list>
#include <memory>
#include <unordered_map>

// Things that take long to make, by what they were made from. When they take too much room, those that nobody
// holds any more go, the one asked for longest ago first.
template <class Key, class T>
class RecentlyUsed {
 public:
  using Pointer = std::shared_ptr<T>;

  // `sizeOf` is asked again each time, as things may grow.
  RecentlyUsed(size_t room, size_t (*sizeOf)(const T&)) : room(room), sizeOf(sizeOf) {}

  Pointer Find(const Key& key) {
    const auto found = places.find(key);
    if (found == places.end()) return nullptr;
    kept.splice(kept.begin(), kept, found->second);
    return found->second->second;
  }
  const Pointer& Keep(const Key& key, Pointer made) {
    kept.emplace_front(key, std::move(made));
    places[key] = kept.begin();
    Drop(room);
    return kept.front().second;
  }
  void Drop(size_t left = 0) {
    size_t taken = 0;
    for (auto one = kept.begin(); one != kept.end();) {
      const size_t size = sizeOf(*one->second);
      const bool held = one == kept.begin() && left > 0;  // it was asked for just now
      if (held || taken + size <= left || one->second.use_count() > 1) {
        taken += size;
        ++one;
      } else {
        places.erase(one->first);
        one = kept.erase(one);
      }
    }
  }
  void Clear() {  // what is held lives on, but is made anew for the next who asks
    places.clear();
    kept.clear();
  }
  template <class Visitor>
  void Visit(Visitor&& visitor) const {
    for (const auto& [key, one] : kept) visitor(key, *one);
  }

 private:
  const size_t room;
  size_t (*const sizeOf)(const T&);
  std::list<std::pair<Key, Pointer>> kept;  // the one used last in front
  std::unordered_map<Key, typename std::list<std::pair<Key, Pointer>>::iterator> places;
};
