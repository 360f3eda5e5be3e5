#pragma once
#include <vector>

#include "engine/core/Object.h"

class CardManagerView;
class Localised;
class SpeechBubbleColorSweep;
class Text;

// Shows what the game is in six pictures, "beat1" to "beat6", with a short sentence each. A touch anywhere
// goes on, and after the last one to the first game.
class IntroAnimController : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;
  void LoadAnimByName(const std::string& anim);  // "quick_intro" has three of the pictures, "long_intro" all

 private:
  Ref<Object> stage, beats, skipButton, alreadyHaveAnAccountButton, balance, mine, theirs;
  Ref<Localised> bubbleText;
  Ref<SpeechBubbleColorSweep> bubble;
  Ref<CardManagerView> tapCard;
  Ref<Text> myTotal, opponentTotal;
  size_t animState = 0;  // the beat on show
  bool isQuick = false;
  RoutineHandle playing;

  Object& Beat(size_t number) const;
  void ResumeAnim();
  void SkipToEnd();
  void Show(size_t beat);
  static void LetOut(Object& beat);
  static void LetIn(Object& beat);
  Routine SpinThroughCards();
  Routine PlayInPairs();
};
