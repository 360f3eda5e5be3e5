#pragma once
#include <string>

#include "ui/popups/Popup.h"

class Text;

// Something went wrong, and the player can only take note of it.
class ErrorView : public Popup {
 public:
  ErrorView() { outlivesScreen = true; }
  void Bind(Binder& bind) override;
  void SetMessage(const std::string& message);
  const std::string& Message() const;
  void Close() override;

 private:
  Ref<Text> messageLabel;
};
