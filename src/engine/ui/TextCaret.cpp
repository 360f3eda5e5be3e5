#include "engine/ui/TextCaret.h"

#include "engine/core/World.h"

void TextCaret::Draw(DrawContext& context) {
  const Text* text = object().Get<Text>();
  if (!field || !text || !field->Focused()) return;
  const TextEditor& editor = field->Editor();
  const Rect box = DrawRect();
  const auto fill = [&](float left, float right, const Rect& line, const Color& fillColor) {
    left = std::clamp(left, box.x, box.Right());
    right = std::clamp(right, box.x, box.Right());
    Quad quad{.rect = {left, -line.Bottom(), right - left, line.height}};
    quad.SetColor(fillColor);
    if (right > left) context.list.AddQuad(context.MakePaint(), quad);
  };
  if (editor.SelectionStart() != editor.SelectionEnd()) {
    const Rect first = text->Caret(editor.SelectionStart()), last = text->Caret(editor.SelectionEnd());
    fill(first.x, last.x, first, color.WithAlpha(color.a * 0.3f));
  }
  const double sinceEdit = world().clock.time - field->LastEdit();
  if (std::fmod(sinceEdit, 1.0) >= 0.5) return;
  constexpr float Width = 4;
  Rect caret = text->Caret(editor.Caret());
  // A centred placeholder would have it in its midst.
  if (editor.Characters().empty() && placeholder) caret.x = placeholder->Caret(0).x;
  const float left = std::clamp(caret.x - Width / 2, box.x, box.Right() - Width);
  fill(left, left + Width, caret, color);
}
