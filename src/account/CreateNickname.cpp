#include "account/CreateNickname.h"

#include "account/AccountRequests.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "operator/Nickname.h"
#include "services/Services.h"
#include "ui/overlay/LoadingView.h"

namespace {
Registered<CreateNickname> registered;
}

bool CreateNickname::ValidateNickname(const std::string& text) {
  const std::string fault = text.empty() ? "" : FaultOfNickname(text, Services::Current().profanity.words);
  ShowError(Localised::Of(fault));
  return !text.empty() && fault.empty();
}

void CreateNickname::ShowError(const std::string& text) {
  errorLabel->SetText(text);
  errorLabel->object().SetActive(!text.empty());
}

void CreateNickname::Bind(Binder& bind) {
  bind("nicknameInputField", nicknameInputField)("errorLabel", errorLabel);
  bind.Action("NicknameValueChangeCheck", [this](Object&) { NicknameValueChangeCheck(); });
  bind.Action("SavePressed", [this](Object&) { SavePressed(); });
}

void CreateNickname::Opened() { ClearError(); }

void CreateNickname::NicknameValueChangeCheck() { ValidateNickname(nicknameInputField->GetText()); }

void CreateNickname::SavePressed() {
  const std::string nickname = nicknameInputField->GetText();
  if (!ValidateNickname(nickname)) return;
  Send<SetCustomerNicknameRequest>(nickname).Then(this, [this, loading = LoadingView()](const auto& request) {
    if (!request->HasAnswer()) return;  // told already
    if (!request->succeeded) return ShowError(request->GetErrorMessage(request->error));
    nicknameUpdated();
    Close();
  });
}
