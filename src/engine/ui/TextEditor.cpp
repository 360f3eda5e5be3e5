#include "engine/ui/TextEditor.h"

#include "engine/data/Unicode.h"

std::string TextEditor::Selected() const {
  return FromCharacters(
      std::u32string_view(characters).substr(SelectionStart(), SelectionEnd() - SelectionStart()));
}

void TextEditor::Set(const std::string& text) {
  characters = ToCharacters(text);
  caret = anchor = characters.size();
}

void TextEditor::MoveCaret(size_t place, bool select) {
  caret = std::min(place, characters.size());
  if (!select) anchor = caret;
}

void TextEditor::SelectAll() {
  anchor = 0;
  caret = characters.size();
}

bool TextEditor::Allows(char32_t character) const {
  if (character < U' ' || character == 0x7F) return false;
  if (content == TextContent::Email) return character != U' ';
  if (content != TextContent::Number) return true;
  if (character == U'-') return caret == 0 && !characters.starts_with(U'-');
  if (character == U'.') return characters.find(U'.') == std::u32string::npos;
  return character >= U'0' && character <= U'9';
}

void TextEditor::Insert(const std::string& text) {
  EraseSelection();
  for (const char32_t character : ToCharacters(text)) {
    if (characterLimit > 0 && characters.size() >= static_cast<size_t>(characterLimit)) break;
    if (Allows(character)) characters.insert(caret++, 1, character);
  }
  anchor = caret;
}

void TextEditor::EraseSelection() {
  const size_t start = SelectionStart();
  characters.erase(start, SelectionEnd() - start);
  caret = anchor = start;
}

size_t TextEditor::WordStart(size_t place) const {
  while (place > 0 && characters[place - 1] == U' ') --place;
  while (place > 0 && characters[place - 1] != U' ') --place;
  return place;
}

size_t TextEditor::WordEnd(size_t place) const {
  while (place < characters.size() && characters[place] == U' ') ++place;
  while (place < characters.size() && characters[place] != U' ') ++place;
  return place;
}

bool TextEditor::HandleKey(const InputEvent& key) {
  const size_t before = key.control ? WordStart(caret) : caret - (caret > 0);
  const size_t after = key.control ? WordEnd(caret) : std::min(caret + 1, characters.size());
  const bool selected = caret != anchor && !key.shift;
  if (key.key == "Left") {
    MoveCaret(selected ? SelectionStart() : before, key.shift);
  } else if (key.key == "Right") {
    MoveCaret(selected ? SelectionEnd() : after, key.shift);
  } else if (key.key == "Home" || key.key == "Up") {
    MoveCaret(0, key.shift);
  } else if (key.key == "End" || key.key == "Down") {
    MoveCaret(characters.size(), key.shift);
  } else if (key.key == "Backspace" || key.key == "Delete") {
    if (caret == anchor) MoveCaret(key.key == "Delete" ? after : before, true);
    EraseSelection();
  } else if (key.key == "A" && key.control) {
    SelectAll();
  } else {
    return false;
  }
  return true;
}
