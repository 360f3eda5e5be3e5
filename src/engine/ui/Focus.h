#pragma once
#include <functional>

#include "engine/core/Event.h"
#include "engine/draw/InputEvent.h"
#include "engine/ui/TextEditor.h"

class Object;
class TextField;

// Which text field gets what is typed: world.Get<Focus>().
class Focus {
 public:
  // The phone's keyboard and clipboard; whoever owns the window fills these in.
  struct Device {
    // For a field in this place. Gives back how much of the screen it covers from below. Units, y up.
    std::function<float(const Rect& area, TextContent content)> showKeyboard;
    std::function<void()> hideKeyboard;
    std::function<std::string()> clipboard;
    std::function<void(const std::string&)> setClipboard;
  };
  Device device;

  Focus();

  TextField* Current() const;
  void Set(TextField* field);  // null takes it away

  void HandleKey(const InputEvent& event);

 private:
  void EndBeside(const Object* pressed);
  void ShowKeyboard(const TextField& field);

  Ref<TextField> current;
};
