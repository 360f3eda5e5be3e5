#include "account/CreateNickname.h"

#include <algorithm>

#include "account/AccountRequests.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "services/Services.h"
#include "ui/overlay/LoadingView.h"

namespace {

Registered<CreateNickname> registered;

constexpr size_t shortest = 6, longest = 15;

bool MayStandInNickname(unsigned char c) { return (c < 128 && std::isalnum(c)) || c == '-' || c == '_'; }

bool StartsAsGuest(const std::string& text) { return ToLower(text).starts_with("guest"); }

// What is wrong with the nickname; empty when nothing is.
std::string Fault(const std::string& text) {
  if (Utf16Length(text) < shortest) return "Nickname must be at least 6 characters.";
  if (Utf16Length(text) > longest) return "This nickname is too long.";
  if (!std::all_of(text.begin(), text.end(), MayStandInNickname)) return "This nickname is invalid.";
  if (StartsAsGuest(text) || Services::Current().profanity.IsRude(text))
    return "This nickname is not permitted.";
  return "";
}

}  // namespace

bool CreateNickname::ValidateNickname(const std::string& text) {
  const std::string fault = text.empty() ? "" : Fault(text);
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
    if (!request->succeeded) return ShowError(request->GetErrorMessage(request->error));
    nicknameUpdated();
    Close();
  });
}
