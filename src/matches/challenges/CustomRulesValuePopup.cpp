#include "matches/challenges/CustomRulesValuePopup.h"

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Templates.h"
#include "engine/ui/TextField.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<CustomRulesValuePopup> registered;

}  // namespace

void CustomRulesValuePopup::Bind(Binder& bind) {
  bind("titleLabel", titleLabel)("buttons", buttons)("resetButton", resetButton);
  bind("inputField", inputField)("refusalLabel", refusalLabel)("doneButton", doneButton);
  bind.Action("InputFieldValueChanged", &CustomRulesValuePopup::InputFieldValueChanged);
  bind.Action("ResetButtonPressed", &CustomRulesValuePopup::ResetButtonPressed);
  bind.Action("DoneButtonPressed", &CustomRulesValuePopup::DoneButtonPressed);
}

void CustomRulesValuePopup::Open(CustomRulesSlideViewController& panel, CustomRule::Kind kind, size_t slot) {
  auto& popup =
      CanvasOverlay::Instance()->Open<CustomRulesValuePopup>("Friend Battles/CustomRulesValuesPopup");
  popup.customRulesSlideViewController = panel;
  popup.currentRule = kind;
  popup.slot = slot;
  popup.Setup();
}

void CustomRulesValuePopup::Setup() {
  const CustomRule& rule = CustomRule::Of(currentRule);
  const CustomRulesDraft& draft = customRulesSlideViewController->draft;
  titleLabel->SetText(Localised::Of(rule.title));
  for (const int value : rule.values) {
    Object& button = Templates::Create("Friend Battles/RuleValue", *buttons);
    button.Find("label")->Get<Text>()->SetText(CustomRule::OfferedLabelOf(currentRule, value));
    button.Get<Button>()->SetInteractable(WhyNot(value).empty());
    button.Get<Button>()->clicked.Add(this, [this, value] { ValueButtonPressed(value); });
  }
  for (Object* part : {&inputField->object(), &refusalLabel->object()}) part->SetActive(rule.isTyped);
  if (currentRule == CustomRule::Boost) {
    if (const int boost = static_cast<int>(draft.Featured()[slot].boost)) ruleValue = boost;
  } else if (draft.IsChosen(currentRule)) {
    ruleValue = draft.Value(currentRule);
  }
  ruleValue ? ValueButtonPressed(*ruleValue) : Refresh();
}

void CustomRulesValuePopup::Refresh() {
  const std::vector<int>& values = CustomRule::Of(currentRule).values;
  for (size_t i = 0; i < values.size(); ++i)
    buttons->Child(i).Get<Image>()->SetSprite(ruleValue == values[i]
                                                  ? "BlueprintSlideView/Selected Container State"
                                                  : "BlueprintSlideView/Unselected Container State");
  resetButton->SetActive(ruleValue.has_value());
  const std::string refusal = ruleValue ? WhyNot(*ruleValue) : "";
  refusalLabel->SetText(refusal);
  doneButton->SetInteractable(ruleValue ? refusal.empty() : inputField->GetText().empty());
}

// Empty for a value that can be chosen.
std::string CustomRulesValuePopup::WhyNot(int value) const {
  const CustomRule& rule = CustomRule::Of(currentRule);
  if (CustomRule::IsTooLittle(currentRule, value)) return Localised::Of(rule.whyNotLess, rule.least);
  if (!customRulesSlideViewController) return "";
  LeagueRules rules = customRulesSlideViewController->draft.Rules();
  if (currentRule != CustomRule::Boost) CustomRule::Set(rules, currentRule, value);
  const bool isCrossed = rules.energyCap > 0 && rules.minimumEnergy > rules.energyCap;  // 0 is none, too
  return isCrossed ? Localised::Of("The minimum can't be more than the maximum.") : "";
}

void CustomRulesValuePopup::ValueButtonPressed(int value) {
  const bool isNumber = value >= 0 || currentRule == CustomRule::Boost;
  inputField->SetText(isNumber && value <= CustomRule::longest ? std::to_string(value) : "");
  ruleValue = value;
  Refresh();
}

void CustomRulesValuePopup::InputFieldValueChanged() {
  ruleValue = ToNumber(inputField->GetText());
  if (ruleValue && *ruleValue > CustomRule::longest)
    return inputField->SetText(std::to_string(CustomRule::longest));
  const int least = currentRule == CustomRule::Boost ? -CustomRule::longest : 0;
  if (ruleValue) ruleValue = std::max(*ruleValue, least);
  Refresh();
}

void CustomRulesValuePopup::ResetButtonPressed() {
  if (!customRulesSlideViewController) return Close();
  CustomRulesDraft& draft = customRulesSlideViewController->draft;
  currentRule == CustomRule::Boost ? draft.SetBoost(slot, 0) : draft.Reset(currentRule);
  customRulesSlideViewController->Setup();
  inputField->Clear();
  ruleValue.reset();
  Refresh();
}

void CustomRulesValuePopup::DoneButtonPressed() {
  if (customRulesSlideViewController && ruleValue) {
    CustomRulesDraft& draft = customRulesSlideViewController->draft;
    currentRule == CustomRule::Boost ? draft.SetBoost(slot, *ruleValue)
                                     : draft.Choose(currentRule, *ruleValue);
    customRulesSlideViewController->Setup();
  }
  Close();
}
