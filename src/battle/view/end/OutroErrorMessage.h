#pragma once
#include "engine/ui/Text.h"

// Why a match has ended strangely.
class OutroErrorMessage : public Component {
 public:
  void SetMessage(const std::string& text) { messageText->SetText(text); }
  void Bind(Binder& bind) override;

 private:
  Ref<Text> messageText;
};
