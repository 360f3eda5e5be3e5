#pragma once
#include "engine/core/Component.h"

class Text;

// How many things wait at a button: <Template src="Parts/Badge" id="badge"/>. Hidden while there are none.
class Badge : public Component {
 public:
  void Show(int count);
  void Bind(Binder& bind) override;

 private:
  Ref<Text> label;
  int shown = 0;
};
