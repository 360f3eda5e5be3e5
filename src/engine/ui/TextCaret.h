#pragma once
#include "engine/ui/TextField.h"

// The caret and the selection of a text field; lies on the same object as the text.
class TextCaret : public Graphic {
 public:
  Ref<TextField> field;
  Ref<Text> placeholder;

  TextCaret() { takesTouches = false; }
  void Draw(DrawContext& context) override;
};
