#pragma once
#include <coroutine>
#include <exception>
#include <functional>
#include <limits>
#include <memory>
#include <vector>

#include "engine/core/Ref.h"

class Clock;
class Component;
class RoutineHandle;
struct RoutineState;

// A function that can wait. It starts when Component::StartRoutine (or another routine's co_await) takes it,
// runs at once up to its first wait, and ends with the component that started it, or when that object is
// hidden.
//
//   Routine Chest::Open() {
//     co_await Seconds(0.5);
//     co_await Until([this] { return lidOpen; });
//     co_await ShowContents();   // another routine
//   }
class [[nodiscard]] Routine {
 public:
  struct promise_type {
    RoutineState* state = nullptr;
    std::coroutine_handle<promise_type> caller;
    std::exception_ptr error;

    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    struct Return {
      bool await_ready() noexcept { return false; }
      std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> done) noexcept;
      void await_resume() noexcept {}
    };
    Return final_suspend() noexcept { return {}; }
    void unhandled_exception() { error = std::current_exception(); }
    void return_void() {}
  };
  using Coroutine = std::coroutine_handle<promise_type>;

  Routine() = default;
  explicit Routine(Coroutine coroutine) : coroutine(coroutine) {}
  Routine(Routine&& other) noexcept : coroutine(std::exchange(other.coroutine, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(coroutine, other.coroutine);
    return *this;
  }
  ~Routine() {
    if (coroutine) coroutine.destroy();
  }

  // Awaiting a routine runs it to its end as part of the caller.
  bool await_ready() const { return !coroutine || coroutine.done(); }
  Coroutine await_suspend(Coroutine caller);
  void await_resume() const;

 private:
  friend struct RoutineState;
  friend class RoutineScheduler;
  Coroutine coroutine;
};

// What a suspended routine waits for. Nothing resumes in the frame in which it began to wait.
struct Wait {
  enum class Kind { Frame, EndOfFrame, Time, Condition } kind = Kind::Frame;
  double seconds = 0;
  std::function<bool()> condition;

  bool await_ready() const { return false; }
  void await_suspend(Routine::Coroutine caller);
  void await_resume() const {}
};
inline Wait NextFrame() { return {}; }
inline Wait EndOfFrame() { return {.kind = Wait::Kind::EndOfFrame}; }
inline Wait Seconds(double seconds) { return {.kind = Wait::Kind::Time, .seconds = seconds}; }
// Waits no longer than that many seconds, whether it has come true or not.
inline Wait Until(std::function<bool()> condition, double longest = std::numeric_limits<double>::infinity()) {
  return {.kind = Wait::Kind::Condition, .seconds = longest, .condition = std::move(condition)};
}
Wait Until(RoutineHandle other);

// Names a routine that was started: asks whether it still runs, or stops it. Empty handles are harmless.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  explicit RoutineHandle(std::shared_ptr<RoutineState> state) : state(std::move(state)) {}
  bool Running() const;
  void Stop();

 private:
  std::shared_ptr<RoutineState> state;
};

// Resumes what is due. The world steps it once a frame; rules without a world may own one and step it
// themselves.
class RoutineScheduler {
 public:
  explicit RoutineScheduler(const Clock& clock) : clock(clock) {}
  ~RoutineScheduler();

  RoutineHandle Start(Routine routine, const Component* owner = nullptr);
  void StopAll(const Component* owner);
  void Step() { Resume(false); }
  void StepEndOfFrame() { Resume(true); }
  bool Idle() const { return running.empty(); }

 private:
  void Resume(bool endOfFrame);

  const Clock& clock;
  std::vector<std::shared_ptr<RoutineState>> running;
};
