#pragma once
#include <string>

#include "engine/core/Tween.h"

class Text;

// Reveals the text of a speech bubble: a sweep of colour runs over it, and the letters stay behind.
class SpeechBubbleColorSweep : public Component {
 public:
  double secondsPerLetter = 0.025;
  Color sweepColour{1, 0.76f, 0.29f, 1};

  void StartColorSweep();
  void Bind(Binder& bind) override;

 private:
  Ref<Text> label;
  std::optional<Color> ownColour;
  Tween sweep;
};

// Says something, and goes again.
class SpeechBubble : public Component {
 public:
  void Say(const std::string& text, double seconds = 3);  // 0 stays until Hide
  void Hide();
  void Bind(Binder& bind) override;

 private:
  Ref<Text> label;
  Ref<SpeechBubbleColorSweep> sweep;
  Timer end;
  Tween size;
};
