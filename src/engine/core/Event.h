#pragma once
#include <deque>
#include <functional>

#include "engine/core/Ref.h"
#include "engine/data/Log.h"

class Component;

// Something that others can listen to. A listener added with an owner ends with that owner; listeners may be
// added and removed while the event is being told, and those added then first hear the next one. One that
// fails is logged, and the others hear it all the same.
template <class... Arguments>
class Event {
 public:
  using Listener = std::function<void(Arguments...)>;
  using Id = int;

  Event() = default;
  // A cloned object has its own events; nobody listens to them yet.
  Event(const Event&) {}
  Event& operator=(const Event&) = delete;

  Id Add(Listener listener) { return Push({}, false, std::move(listener)); }

  template <class Owner>
  Id Add(Owner* owner, Listener listener) {
    return Push(Ref<const Referable>(owner), true, std::move(listener));
  }
  template <class Owner, class Base>
  Id Add(Owner* owner, void (Base::*method)(Arguments...)) {
    return Add(owner, [owner, method](Arguments... arguments) { (owner->*method)(arguments...); });
  }

  void Remove(Id id) {
    for (auto& entry : entries) {
      if (entry.id == id) entry.dead = true;
    }
    Tidy();
  }
  void RemoveOwner(const Referable* owner) {
    for (auto& entry : entries) {
      if (entry.owned && entry.owner.Get() == owner) entry.dead = true;
    }
    Tidy();
  }
  void Clear() {
    for (auto& entry : entries) entry.dead = true;
    Tidy();
  }
  bool Empty() const {
    for (auto& entry : entries) {
      if (!entry.Gone()) return false;
    }
    return true;
  }

  void operator()(Arguments... arguments) {
    struct Depth {
      Event& event;
      explicit Depth(Event& event) : event(event) { ++event.depth; }
      ~Depth() {
        --event.depth;
        event.Tidy();
      }
    } guard(*this);
    const size_t count = entries.size();
    for (size_t i = 0; i < count; ++i) {
      if (!entries[i].Gone()) Guarded("A listener", [&] { entries[i].listener(arguments...); });
    }
  }

 private:
  struct Entry {
    Id id;
    Ref<const Referable> owner;
    bool owned;
    Listener listener;
    bool dead = false;
    bool Gone() const { return dead || (owned && !owner); }
  };

  Id Push(Ref<const Referable> owner, bool owned, Listener listener) {
    Tidy();
    entries.push_back({++lastId, std::move(owner), owned, std::move(listener)});
    return lastId;
  }
  void Tidy() {
    if (depth == 0) std::erase_if(entries, [](const Entry& entry) { return entry.Gone(); });
  }

  std::deque<Entry> entries;  // a deque, so that a listener stays in place while others are added
  int depth = 0;
  Id lastId = 0;
};
