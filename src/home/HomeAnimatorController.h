#pragma once
#include "engine/core/Object.h"

class Customer;
class Particles;
class Text;
struct HomeUnlock;

// The lock on a button whose place hasn't opened yet. On the day that it does, it shakes, bursts and falls
// off.
class HomeAnimatorController : public Component {
 public:
  void Show(const HomeUnlock& unlock, const Customer& player);

  void Bind(Binder& bind) override;

 private:
  Ref<Object> lock;
  Ref<Text> levelLabel;
  Ref<Particles> sparks;
  Routine StartUnlockAnimation();
};
