#pragma once
#include "engine/core/Tween.h"
#include "engine/ui/Text.h"

// A number that never jumps: it counts from what it shows to its new value.
class NumberLabel : public Component {
 public:
  int Value() const { return target; }
  void CountTo(int value, double seconds);
  // What stands behind the number, smaller: "/10". Seen from the next change on.
  std::string suffix;
  Event<float> stepped;  // with the number shown

  void Bind(Binder& bind) override;

 private:
  Ref<Text> text;
  bool sign = false;        // a plus before what is above 0
  bool isUnsigned = false;  // only how far from 0 it is
  int target = 0;
  float shown = 0;
  Tween counting;

  void Show(float value);
};
