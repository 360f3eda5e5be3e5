#pragma once
#include "engine/ui/Control.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextEditor.h"

// One line that the player writes. Its layout may have texts named "text" and "placeholder"; it makes those
// that are missing.
class TextField : public Control, public ClickHandler {
 public:
  Event<const std::string&> changed;    // by the player or by SetText; in layouts: change
  Event<const std::string&> submitted;  // in layouts: submit
  Event<bool> focusChanged;             // in layouts: focus and blur

  const std::string& GetText() const { return value; }
  void SetText(const std::string& text);
  void Clear() { SetText(""); }
  void SetPlaceholder(const std::string& text);
  void SetCharacterLimit(int limit) { editor.characterLimit = limit; }
  void SetContent(TextContent content);
  TextContent Content() const { return editor.content; }

  // Opens the phone's keyboard.
  void TakeFocus();
  void LoseFocus();
  bool Focused() const;

  const TextEditor& Editor() const { return editor; }
  double LastEdit() const { return lastEdit; }  // the caret blinks from then on

  void Bind(Binder& bind) override;
  void Awake() override;
  void OnDisable() override;
  void OnRectChanged() override;
  void OnPointerClick(Pointer& pointer) override;

 private:
  friend class Focus;
  void FocusChanged(bool focused);
  void HandleKey(const InputEvent& event);
  void HandleShortcut(const std::string& key);
  void Submit();

  Text& MakeLabel(const char* name) const;
  void Edited();   // takes over what the editor holds
  void Refresh();  // shows it
  void ScrollToCaret();

  std::string value, placeholderText;
  TextEditor editor;
  double lastEdit = 0;
  Ref<Text> label, placeholder;
};
