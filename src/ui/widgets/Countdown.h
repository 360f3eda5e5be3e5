#pragma once
#include "engine/core/Object.h"

class Text;

// Shows on its object's text how long it is until a moment, and tells once that has come. Goes on while it is
// hidden.
class Countdown : public Component {
 public:
  // Until what comes after a moment is asked for: the operator's clock may be a little behind.
  static constexpr double pause = 5;

  void To(int64_t epochSeconds);
  void Stop();
  Event<> over;  // also when the moment had gone by already
  // A while later: what comes next can be asked for. If the operator gives the same moment once more, this
  // device's clock is ahead, perhaps by hours: it takes longer each time.
  Event<> askNext;

  void Awake() override;

 private:
  Ref<Text> label;
  Timer ticking;
  int64_t end = 0;
  double wait = pause;
  void Tick();
};
