#pragma once
#include <functional>

#include "engine/core/Easing.h"
#include "engine/core/Ref.h"

class Object;

enum class Loop { Restart, ThereAndBack, AddUp };

// One running change: where it stands in its time. What it changes is the subclass's business.
class TweenState {
 public:
  virtual ~TweenState() = default;

  double delay = 0, duration = 0;
  int loops = 1;  // below 0: endless
  Loop loop = Loop::Restart;
  Easing easing;
  bool relative = false;
  std::function<void()> onStart, onUpdate, onComplete;

  Ref<const Referable> target;
  const Object* object = nullptr;  // the target, or the object that it sits on

  bool paused = false, backwards = false, killed = false;
  bool listed = false;        // in the list of those that step by themselves
  int64_t startedFrame = -1;  // the frame of its making doesn't count

  double Total() const;
  bool Gone() const { return killed || !target; }
  bool Finished() const { return backwards ? position <= 0 : completed; }
  double Position() const { return position; }
  // Shows how things are so long after the start.
  void Seek(double to);
  void Advance(double seconds);
  void Complete();
  // From the start again. `fresh` reads the starting values anew.
  void Rewind(bool fresh = false);
  // Whether it changes the target, or anything of the object (which may be null).
  bool Concerns(const Referable* other, const Object* otherObject) const {
    return target == other || (otherObject && object == otherObject);
  }
  // Ends it, or what it holds, where that concerns them.
  virtual void Kill(const Referable* other, const Object* otherObject) {
    killed |= Concerns(other, otherObject);
  }

 protected:
  virtual void Begin() {}  // reads the starting values
  virtual void Show(double part, int round) = 0;
  virtual void EndRound(int) {}  // before the next one is shown
  virtual void Reset(bool fresh) {
    if (!fresh) Show(0, 0);
  }

 private:
  double position = 0;
  int round = 0;
  bool begun = false, completed = false;
};
