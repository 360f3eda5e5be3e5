#pragma once
#include <string>

#include "engine/core/Component.h"

// Shows the text of its object, or the hint of its text field, in the player's language. The layout's text is
// the localisation key, without "LK_", and stands in where a translation is missing:
//
//   <Text components="Localised">Continue with e-mail</Text>
class Localised : public Component {
 public:
  void Bind(Binder& bind) override;
  void OnEnable() override;

 private:
  std::string text, placeholder;
  bool listening = false;
  void Refresh();
};
