#pragma once
#include <vector>

#include "engine/core/Object.h"

class Text;

// The captions of a row of buttons look like one row only at one size: that of the one with the least room.
// Texts with sharesSize="true" join by themselves, with those of the buttons beside their own.
class SharedTextSize : public Component {
 public:
  SharedTextSize() = default;
  SharedTextSize(const SharedTextSize& other) : Component(other) {}  // a clone's texts join it anew

  static SharedTextSize* For(const Text& text);  // null when it stands on no button
  void Join(Text& text) { texts.push_back(text); }
  float Smallest() const;

 private:
  std::vector<Ref<Text>> texts;
};
