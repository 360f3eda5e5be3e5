#pragma once
#include "engine/core/Object.h"

class Button;
class TextField;

// The tab in which a player enters the code of somebody else's deck.
class DeckCodeViewController : public Component {
 public:
  void Bind(Binder& bind) override;
  void OnEnable() override;

 private:
  Ref<TextField> inputField;
  Ref<Button> sendButton;
  void InputFieldValueChanged();
  void SendDeckCode();
};
