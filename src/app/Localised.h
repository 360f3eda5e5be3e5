#pragma once
#include <string>

#include "engine/core/Component.h"

// Shows the text of its object, or the hint of its text field, in the player's language, also after that has
// changed. The layout's text is the localisation key, without "LK_", and stands in where a translation is
// missing:
//
//   <Text components="Localised">Continue with e-mail</Text>
class Localised : public Component {
 public:
  void Show(const std::string& newText);  // another text, also by its key

  // Just the translation, for texts that code puts together.
  static std::string Of(const std::string& text);
  // With values in its places: Of("{0} of {1} collected", 3, 12).
  template <class First, class... Values>
  static std::string Of(const std::string& text, const First& first, const Values&... values) {
    return Filled(Of(text), {fmt::to_string(first), fmt::to_string(values)...});
  }
  // The text that the number asks for: Count(copies, "{0} copy", "{0} copies").
  static std::string Count(int64_t count, const std::string& one, const std::string& many);

  // The same for a text that comes from elsewhere.
  static std::string Filled(std::string text, const std::vector<std::string>& values);

  void Bind(Binder& bind) override;
  void OnEnable() override;

 private:
  std::string text, placeholder;
  bool listening = false;
  void Refresh();
};
