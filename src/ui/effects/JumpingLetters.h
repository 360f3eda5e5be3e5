#pragma once
#include <string>

#include "engine/core/Tween.h"

class Text;

// The letters of its text jump in one after another, and can hop again in a wave.
//
//   <Text components="JumpingLetters" style="victory" text="Victory!"/>
class JumpingLetters : public Component {
 public:
  double delayBetween = 0.045;
  float height = 70;
  bool playsAtOnce = true;
  double waveEvery = 0;  // seconds; 0 for never

  void Play();
  void Play(const std::string& text);
  void Wave();

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  void MakeLetters();
  std::vector<Ref<Object>> letters;
  Timer waves;
};
