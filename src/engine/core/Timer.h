#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Ref.h"

class Clock;

// Names a delayed or repeating call. Empty handles are harmless. One that is dropped lets the call happen;
// one that is kept and then given another timer, or none, stops the one it had.
class Timer {
 public:
  Timer() = default;
  Timer(const Timer&) {}  // a copied component starts without its model's timers
  Timer(Timer&&) = default;
  Timer& operator=(Timer&& other) {
    if (state != other.state) Cancel();
    state = std::move(other.state);
    return *this;
  }
  bool Pending() const { return state && state->pending; }
  void Cancel() {
    if (state) state->pending = false;
  }

 private:
  friend class Timers;
  struct State {
    Ref<const Referable> owner;
    std::function<void()> call;
    double interval, due;
    bool pending = true;
  };
  explicit Timer(std::shared_ptr<State> state) : state(std::move(state)) {}
  std::shared_ptr<State> state;
};

// By game time, which stands still while the device sleeps. What repeats is due at once when it has slept for
// so long: it may look at the time of day.
class Timers {
 public:
  explicit Timers(const Clock& clock) : clock(clock) {}
  // An interval of 0 calls once.
  Timer Add(const Referable* owner, double delay, double interval, std::function<void()> call);
  void Step();

 private:
  const Clock& clock;
  std::vector<std::shared_ptr<Timer::State>> timers;
  int64_t lastStep = 0;  // UTC
  void CatchUp();
};
