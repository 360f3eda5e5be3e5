#include "engine/ui/TextField.h"

#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Focus.h"
#include "engine/ui/TextCaret.h"

void TextField::Bind(Binder& bind) {
  Control::Bind(bind);
  bind.Optional("text", label).Optional("placeholder", placeholder);
  bind.Value("text", value).Value("placeholder", placeholderText);
  bind.Value("characterLimit", editor.characterLimit);
  bind.Choice("content", editor.content, {"standard", "email", "password", "number"});
}

void TextField::Awake() {
  Control::Awake();
  if (!placeholder) {
    placeholder = MakeLabel("placeholder");
    placeholder->color.a *= 0.5f;
  }
  if (!label) label = MakeLabel("text");
  TextStyle style = label->Style();
  style.wrap = false;
  style.overflow = TextOverflow::Clip;
  label->SetStyle(style);
  label->SetRaw(true);
  auto& caret = label->object().GetOrAdd<TextCaret>();
  caret.field = this;
  caret.placeholder = placeholder;
  caret.color = label->color;
  if (!placeholderText.empty()) placeholder->SetText(placeholderText);
  editor.Set(value);
  Refresh();
}

Text& TextField::MakeLabel(const char* name) const {
  Object& made = object().AddChild(name);
  made.rect.Stretch();
  made.rect.SetOffsets({28, 0}, {-28, 0});
  Text& text = made.Add<Text>();
  TextStyle style;
  style.alignment = TextAlignment::Left;
  style.wrap = false;
  style.overflow = TextOverflow::Ellipsis;
  text.SetStyle(style);
  return text;
}

void TextField::SetText(const std::string& text) {
  if (text == value) return;
  editor.Set(text);
  Edited();
}

void TextField::SetPlaceholder(const std::string& text) {
  placeholderText = text;
  if (placeholder) placeholder->SetText(text);
}

void TextField::SetContent(TextContent content) {
  editor.content = content;
  Refresh();
}

void TextField::Edited() {
  const std::string now = FromCharacters(editor.Characters());
  const bool differs = now != value;
  value = now;
  lastEdit = world().clock.time;
  Refresh();
  if (!differs) return;
  changed(now);
  object().Fire("change");
}

void TextField::Refresh() {
  if (!label) return;
  const bool hidden = editor.content == TextContent::Password;
  label->SetText(hidden ? FromCharacters(std::u32string(editor.Characters().size(), U'•')) : value);
  placeholder->object().SetActive(value.empty());
  ScrollToCaret();
}

// A text set before the first layout was scrolled for no width at all.
void TextField::OnRectChanged() {
  if (label) ScrollToCaret();
}

void TextField::ScrollToCaret() {
  const Rect box = label->DrawRect();
  if (label->Layout().extent.x <= box.width) {
    label->scroll = {};
    return;
  }
  // No gap at either end of a long text, and the caret in sight.
  const float first = label->Caret(0).x, last = label->Caret(editor.Characters().size()).x;
  if (first > box.x) label->scroll.x -= first - box.x;
  if (last < box.Right()) label->scroll.x += box.Right() - last;
  const float caret = label->Caret(editor.Caret()).x;
  label->scroll.x += std::clamp(caret, box.x, box.Right()) - caret;
}

// --- Focus ---

void TextField::TakeFocus() {
  if (Interactable() && ActiveAndEnabled()) world().Get<Focus>().Set(this);
}

void TextField::LoseFocus() {
  if (Focused()) world().Get<Focus>().Set(nullptr);
}

bool TextField::Focused() const { return world().Get<Focus>().Current() == this; }

void TextField::FocusChanged(bool focused) {
  lastEdit = world().clock.time;
  if (!focused) editor.MoveCaret(editor.Caret());
  focusChanged(focused);
  object().Fire(focused ? "focus" : "blur");
}

void TextField::OnDisable() {
  Control::OnDisable();
  LoseFocus();
}

void TextField::OnPointerClick(Pointer& pointer) {
  if (!Interactable()) return;
  const bool opensKeyboard = !Focused();
  TakeFocus();
  const Vec3 place = label->object().rect.ToWorld().InversePoint(pointer.position);
  size_t caret = label->CaretAt(place.Flat());
  // Whoever comes back goes on after a word, and only a second touch goes between its letters.
  if (opensKeyboard) caret = std::min(editor.Characters().find(U' ', caret), editor.Characters().size());
  editor.MoveCaret(caret);
  lastEdit = world().clock.time;
}

// --- Typing ---

void TextField::HandleKey(const InputEvent& event) {
  if (event.type == InputEvent::Type::TextTyped) {
    editor.Insert(event.text);
    Edited();
  } else if (event.type != InputEvent::Type::KeyDown) {
    return;
  } else if (event.key == "Return" || event.key == "Keypad Enter") {
    Submit();
  } else if (event.key == "Escape") {
    LoseFocus();
  } else if (editor.HandleKey(event)) {
    Edited();
  } else if (event.control) {
    HandleShortcut(event.key);
  }
}

void TextField::HandleShortcut(const std::string& key) {
  const Focus::Device& device = world().Get<Focus>().device;
  if (key == "V" && device.clipboard) {
    editor.Insert(device.clipboard());
    Edited();
  } else if ((key == "C" || key == "X") && device.setClipboard && editor.content != TextContent::Password) {
    device.setClipboard(editor.Selected());
    if (key == "C") return;
    editor.EraseSelection();
    Edited();
  }
}

void TextField::Submit() {
  submitted(std::string(value));
  object().Fire("submit");
  LoseFocus();
}
