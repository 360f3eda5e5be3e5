/*
 * Plays tweens and calls along one timeline that is itself a tween. Begin hands the sequence to
 * the world's running tweens, and the builder methods then sort steps into its state by start
 * time. TweenState::Seek reaches Show or EndRound, and both use MoveTo to carry the head from its
 * old time to the new one, bringing along the tweens it touches.
 */
#include "engine/core/Sequence.h"

class Sequence::State : public TweenState {
 public:
  struct Step {
    double start, end;
    std::shared_ptr<TweenState> tween;
    std::function<void()> call;
  };
  std::vector<Step> steps;  // by start
  double lastStart = 0;

  void Insert(Step step) {
    duration = std::max(duration, step.end);
    lastStart = step.start;
    // Goes behind steps with the same start, so these run in the order they were added. MoveTo
    // needs the sorting to stop at the first later step.
    steps.insert(std::ranges::upper_bound(steps, step.start, {}, &Step::start), std::move(step));
  }

  void Kill(const Referable* other, const Object* otherObject) override {
    TweenState::Kill(other, otherObject);
    for (auto& step : steps) {
      if (step.tween) step.tween->Kill(other, otherObject);
    }
  }

 private:
  // Steps that end at the head are done; before the start not even those of no length are.
  static constexpr double beforeStart = -1;
  double head = beforeStart;

  void Show(double part, int) override {
    // With an endless duration Seek's part stays 0, so the time comes from the position instead.
    MoveTo(std::isfinite(duration) ? part * duration : Position() - delay);  // its last tween may be endless
  }

  void MoveTo(double time) {
    const double from = std::exchange(head, time);
    if (time >= from) {
      for (auto& step : steps) {
        if (step.start > time) break;
        // A call at 0.7 runs when the head goes from 0.6 to 0.7, and is passed over when it goes
        // on from 0.7.
        if (step.end <= from) continue;
        if (step.call) step.call();
        if (step.tween) step.tween->Seek(time >= step.end ? step.tween->Total() : time - step.start);
        // A call or a tween's callback may have killed the sequence.
        if (killed) return;
      }
    } else {
      // Last to first, so that where two tweens change the same thing, the earlier one has the
      // final word.
      for (size_t i = steps.size(); i-- > 0;) {
        const Step& step = steps[i];
        if (step.tween && step.start < from && step.end > time) step.tween->Seek(time - step.start);
      }
    }
  }

  void EndRound(int round) override {
    if (loop == Loop::ThereAndBack) {
      MoveTo(round % 2 ? 0 : duration);
      // Lies below every step at 0, so that even those of no length run again in the next round.
      if (round % 2) head = beforeStart;
      return;
    }
    MoveTo(duration);
    Reset(loop == Loop::AddUp);
  }

  void Reset(bool fresh) override {
    for (size_t i = steps.size(); i-- > 0;) {
      if (steps[i].tween) steps[i].tween->Rewind(fresh);
    }
    head = beforeStart;
  }
};

void Sequence::Begin(const Referable* target, const Object* object) {
  state = Tweening::Start(std::make_shared<State>(), target, object, 0);
}

Sequence::State* Sequence::Steps() const { return static_cast<State*>(state.get()); }

Sequence& Sequence::Insert(double at, const Tween& tween) {
  if (!state || !tween.state) return *this;
  tween.state->listed = false;  // steps with the sequence from now on
  // The length is read here: delay and loops must be set on the tween before it is added.
  Steps()->Insert({at, at + tween.state->Total(), tween.state, {}});
  return *this;
}
Sequence& Sequence::Append(const Tween& tween) { return state ? Insert(state->duration, tween) : *this; }
Sequence& Sequence::Join(const Tween& tween) { return state ? Insert(Steps()->lastStart, tween) : *this; }

Sequence& Sequence::Interval(double seconds) {
  if (state) state->duration += seconds;
  return *this;
}

Sequence& Sequence::CallAt(double at, std::function<void()> call) {
  if (state) Steps()->Insert({at, at, nullptr, std::move(call)});
  return *this;
}
Sequence& Sequence::Call(std::function<void()> call) {
  return state ? CallAt(state->duration, std::move(call)) : *this;
}
