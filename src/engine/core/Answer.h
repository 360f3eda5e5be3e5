#pragma once
#include <functional>
#include <memory>
#include <optional>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"

// What somebody else will say later. Whoever answers takes it as a callback; whoever waits awaits it:
//
//   const Answer<bool> loaded;
//   texts.LoadSheets(loaded);
//   if (co_await loaded) ...
//
// Outside of routines `Then` calls back. The waiting ends with its owner, what is waited for goes on.
template <class T>
class Answer {
 public:
  // Only the first answer counts.
  void operator()(T value) const {
    if (Ready()) return;
    const auto kept = state;
    kept->value = std::move(value);
    kept->answered(*kept->value);
    kept->answered.Clear();  // with what the callbacks held
  }
  bool Ready() const { return state->value.has_value(); }
  const T& Value() const { return *state->value; }  // once it is ready

  // Called once, also while the owner is hidden; at once when the answer is there already.
  template <class Owner>
  void Then(Owner* owner, std::function<void(const T&)> call) const {
    if (Ready()) return call(Value());
    state->answered.Add(owner, std::move(call));
  }

  bool await_ready() const { return Ready(); }
  void await_suspend(Routine::Coroutine caller) const {
    Until([state = state] { return state->value.has_value(); }).await_suspend(caller);
  }
  T await_resume() const { return Value(); }

 private:
  struct State {
    std::optional<T> value;
    Event<const T&> answered;
  };
  std::shared_ptr<State> state = std::make_shared<State>();
};
