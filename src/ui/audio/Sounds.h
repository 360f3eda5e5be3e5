#pragma once
#include <map>
#include <set>
#include <string>

#include "engine/platform/Audio.h"

// Short sounds by the name of their file in assets/sounds: Sounds::Play("Card Flip").
class Sounds {
 public:
  static constexpr const char* group = "Effects";

  // The same one several times in a frame, for five cards at once, is heard once.
  static void Play(const std::string& name, float volume = 1);
  // Null when it is missing, which is reported once.
  static SoundClipPtr Clip(const std::string& name);

  // Every control answers the finger from now on. A button with the tag "silent" makes its own sound.
  static void AnswerTouches();

 private:
  std::set<std::string> missing;
  std::map<std::string, int64_t> played;  // the frame in which each began last
};
