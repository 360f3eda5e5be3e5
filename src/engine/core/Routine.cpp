#include "engine/core/Routine.h"

#include "engine/core/Clock.h"
#include "engine/data/Log.h"

struct RoutineState {
  const Clock& clock;
  const Component* owner;
  Routine root;
  Routine::Coroutine current;  // the innermost routine, the one that waits
  Wait wait;
  double due = 0;
  int64_t waitingSince = 0;
  bool inside = false;  // being resumed right now: a routine may stop itself
  bool stopped = false;

  bool Done() const { return stopped || !root.coroutine || root.coroutine.done(); }

  bool Due(bool endOfFrame) const {
    if ((wait.kind == Wait::Kind::EndOfFrame) != endOfFrame) return false;
    if (endOfFrame) return true;
    if (clock.frame <= waitingSince) return false;
    switch (wait.kind) {
      case Wait::Kind::Time:
        return clock.time >= due;
      case Wait::Kind::Condition:
        return (wait.condition() || clock.time >= due) && !stopped;  // it may have stopped this very routine
      default:
        return true;
    }
  }

  void Step(bool endOfFrame) {
    try {
      if (Due(endOfFrame)) Resume();
    } catch (...) {
      Report(std::current_exception());
      Stop();
    }
  }

  void Resume() {
    inside = true;
    current.resume();
    inside = false;
    if (!Done()) return;
    // What it held ends with it, whoever still has its handle.
    const Routine ended = std::exchange(root, {});
    if (!stopped && ended.coroutine.promise().error) Report(ended.coroutine.promise().error);
  }

  void Stop() {
    stopped = true;
    if (!inside) root = {};
  }

  static void Report(const std::exception_ptr& error) {
    try {
      std::rethrow_exception(error);
    } catch (const std::exception& exception) {
      LogError("A routine ended with an error: {}", exception.what());
    } catch (...) {
      LogError("A routine ended with an unknown error");
    }
  }
};

std::coroutine_handle<> Routine::promise_type::Return::await_suspend(Coroutine done) noexcept {
  auto& promise = done.promise();
  if (!promise.caller) return std::noop_coroutine();
  promise.state->current = promise.caller;
  return promise.caller;
}

Routine::Coroutine Routine::await_suspend(Coroutine caller) {
  coroutine.promise().state = caller.promise().state;
  coroutine.promise().caller = caller;
  caller.promise().state->current = coroutine;
  return coroutine;
}

void Routine::await_resume() const {
  if (coroutine && coroutine.promise().error) std::rethrow_exception(coroutine.promise().error);
}

void Wait::await_suspend(Routine::Coroutine caller) {
  RoutineState& state = *caller.promise().state;
  state.due = state.clock.time + seconds;
  state.waitingSince = state.clock.frame;
  state.wait = std::move(*this);
}

Wait Until(RoutineHandle other) {
  return Until([other] { return !other.Running(); });
}

bool RoutineHandle::Running() const { return state && !state->Done(); }

void RoutineHandle::Stop() {
  if (state) state->Stop();
}

RoutineScheduler::~RoutineScheduler() {
  for (auto& state : running) state->Stop();
}

RoutineHandle RoutineScheduler::Start(Routine routine, const Component* owner) {
  if (!routine.coroutine) return {};
  auto state = std::make_shared<RoutineState>(clock, owner, std::move(routine));
  state->current = state->root.coroutine;
  state->current.promise().state = state.get();
  running.push_back(state);
  state->Resume();
  return RoutineHandle(state);
}

void RoutineScheduler::StopAll(const Component* owner) {
  // Stopping runs destructors, which may start or stop other routines: go by index.
  for (size_t i = 0; i < running.size(); ++i) {
    if (running[i]->owner == owner) std::shared_ptr(running[i])->Stop();
  }
}

void RoutineScheduler::Resume(bool endOfFrame) {
  const size_t count = running.size();
  for (size_t i = 0; i < count; ++i) {
    const auto state = running[i];
    if (!state->Done() && !state->inside) state->Step(endOfFrame);
  }
  std::erase_if(running, [](const auto& state) { return state->Done(); });
}
