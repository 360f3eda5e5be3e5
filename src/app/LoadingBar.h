#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Tween.h"

// The progress of a long start. A screen's bar derives from it and draws what it is told.
class LoadingBar : public Component {
 public:
  // Fills the bar to the fraction in 0.35 seconds. The text appears at once, or with `delay` a moment later;
  // an empty one leaves what is there.
  void UpdateLoadingBar(float fraction, const std::string& text = {}, bool delay = false);

  float Fill() const { return fill; }

 protected:
  virtual void ShowFill(float) {}
  virtual void ShowText(const std::string&) {}

 private:
  static constexpr double textDelay = 0.35;
  float fill = 0;
  Timer nextText;
  Tween filling;
};
