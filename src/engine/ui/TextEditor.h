#pragma once
#include <string>

#include "engine/draw/InputEvent.h"

// What the player may type.
enum class TextContent { Standard, Email, Password, Number };

// The characters of a text field, its caret, and what is selected between the caret and the anchor.
class TextEditor {
 public:
  TextContent content = TextContent::Standard;
  int characterLimit = 0;  // 0 for none

  const std::u32string& Characters() const { return characters; }
  size_t Caret() const { return caret; }
  size_t SelectionStart() const { return std::min(caret, anchor); }
  size_t SelectionEnd() const { return std::max(caret, anchor); }
  std::string Selected() const;

  void Set(const std::string& text);  // the caret goes to the end
  void MoveCaret(size_t place, bool select = false);
  void SelectAll();
  // In place of the selection; leaves out what the content doesn't allow and what is too long.
  void Insert(const std::string& text);
  void EraseSelection();
  // Moving and deleting keys; false for others.
  bool HandleKey(const InputEvent& key);

 private:
  bool Allows(char32_t character) const;
  size_t WordStart(size_t place) const;
  size_t WordEnd(size_t place) const;

  std::u32string characters;
  size_t caret = 0, anchor = 0;
};
