#include "matches/challenges/FriendChallengeRulesPopup.h"

#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/TextField.h"
#include "matches/challenges/RulesCodes.h"
#include "services/Services.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<FriendChallengeRulesPopup> registered;

void TellOfBrokenLine() {
  CanvasOverlay::ShowErrorMessage(Localised::Of("Cannot contact the server. Please try again."));
}

}  // namespace

void FriendChallengeRulesPopup::Bind(Binder& bind) {
  bind("rulesInputField", rulesInputField)("enterCodeButton", enterCodeButton)("codeLabel", codeLabel);
  bind("generateCodeContainer", generateCodeContainer)("shareCodeContainer", shareCodeContainer);
  bind("codeButtons", codeButtons);
  bind("loadingSpinner", loadingSpinner)("enterSpinner", enterSpinner)("toast", toast);
  bind.Action("GenerateRulesCodeButtonPressed", &FriendChallengeRulesPopup::GenerateRulesCodeButtonPressed);
  bind.Action("ValueChanged", &FriendChallengeRulesPopup::ValueChanged);
  bind.Action("EnterButtonPressed", &FriendChallengeRulesPopup::EnterButtonPressed);
  bind.Action("ShareButtonPressed", &FriendChallengeRulesPopup::ShareButtonPressed);
  bind.Action("CopyButtonPressed", &FriendChallengeRulesPopup::CopyButtonPressed);
}

void FriendChallengeRulesPopup::Open(CustomRulesSlideViewController& panel) {
  auto& popup = CanvasOverlay::Instance()->Open<FriendChallengeRulesPopup>("Game/FriendChallengeRulesPopup");
  popup.rulesSlideViewController = panel;
  popup.ValueChanged();
  popup.ShowCode();
}

void FriendChallengeRulesPopup::ShowCode() {
  const std::string& code = rulesSlideViewController->draft.currrentCode;
  codeLabel->SetText(code);
  generateCodeContainer->SetActive(code.empty());
  shareCodeContainer->SetActive(!code.empty());
  codeButtons->SetActive(!code.empty());
  loadingSpinner->SetActive(false);
}

Routine FriendChallengeRulesPopup::Generate() {
  generateCodeContainer->SetActive(false);
  loadingSpinner->SetActive(true);
  std::string code;
  co_await RulesCodes::CodeOf(rulesSlideViewController->draft.Rules(), code);
  if (code.empty()) TellOfBrokenLine();
  rulesSlideViewController->draft.currrentCode = code;
  rulesSlideViewController->Setup();
  ShowCode();
}

void FriendChallengeRulesPopup::ValueChanged() {
  enterCodeButton->SetInteractable(TypedCode(rulesInputField->GetText()).size() == RulesCodes::length);
}

// A code that nobody has made leaves the button off until the text changes.
Routine FriendChallengeRulesPopup::Enter() {
  enterCodeButton->SetInteractable(false);
  enterSpinner->SetActive(true);
  std::optional<LeagueRules> rules;
  bool answered = false;
  co_await RulesCodes::RulesOf(TypedCode(rulesInputField->GetText()), rules, answered);
  enterSpinner->SetActive(false);
  if (!answered) {
    ValueChanged();
    co_return TellOfBrokenLine();
  }
  if (!rules) {
    LogInfo("Failed to get rules!");
    co_return CanvasOverlay::ShowErrorMessage(Localised::Of("Nobody has this code."));
  }
  rulesSlideViewController->draft.Load(*rules);
  rulesSlideViewController->Setup();
  Close();
}

void FriendChallengeRulesPopup::ShareButtonPressed() {
  const std::string& code = rulesSlideViewController->draft.currrentCode;
  AnalyticsManager::ContentShared("game_rules", code);
  Services::Current().shareSheet.Share(Localised::Of("Rules Code:", code));
}

void FriendChallengeRulesPopup::CopyButtonPressed() {
  Services::Current().clipboard.SetText(rulesSlideViewController->draft.currrentCode);
  auto& group = toast->GetOrAdd<CanvasGroup>();
  KillTweens(group);
  TweenTo(group, Property::Opacity, 1, 0.3).OnComplete([&group] {
    TweenTo(group, Property::Opacity, 0, 0.3).Delay(2);
  });
}
