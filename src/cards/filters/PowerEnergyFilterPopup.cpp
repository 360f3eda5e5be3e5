#include "cards/filters/PowerEnergyFilterPopup.h"

#include "app/Localised.h"
#include "cards/filters/CriteriaTexts.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/RangeSlider.h"
#include "engine/ui/TextField.h"

namespace {
Registered<PowerEnergyFilterPopup> registered;
constexpr int maxPower = 100, maxEnergy = 15;
}  // namespace

void PowerEnergyFilterPopup::Bind(Binder& bind) {
  bind("title", title)("slider", slider)("minInputField", minInputField)("maxInputField", maxInputField);
  bind.Action("RangeUpdated", &PowerEnergyFilterPopup::RangeUpdated);
  bind.Action("InputFieldChanged", &PowerEnergyFilterPopup::InputFieldChanged);
  bind.Action("Reset", &PowerEnergyFilterPopup::Reset);
  bind.Action("DoneButtonPressed", &PowerEnergyFilterPopup::DoneButtonPressed);
}

void PowerEnergyFilterPopup::Edit(FilterViewController& panel) {
  filterController = panel;
  greatest = panel.currentCriteria == Criteria::POWER ? maxPower : maxEnergy;
  title->SetText(Localised::Of(LookOf(panel.currentCriteria).label));
  maxInputField->SetPlaceholder(greatest == maxPower ? "99+" : "15+");
  slider->SetMaximum(static_cast<float>(greatest));
  const std::vector<int> values = panel.CurrentValues();
  slider->SetValues(static_cast<float>(values.empty() ? 0 : values.front()),
                    static_cast<float>(values.empty() ? greatest : values.back()));
  RangeUpdated();
}

// The field in which the player writes follows once they leave it: "2" may become "25".
void PowerEnergyFilterPopup::RangeUpdated() {
  if (std::exchange(following, true)) return;
  const int low = static_cast<int>(slider->Low()), high = static_cast<int>(slider->High());
  if (!minInputField->Focused()) minInputField->SetText(low == 0 ? "" : std::to_string(low));
  if (!maxInputField->Focused()) maxInputField->SetText(high == greatest ? "" : std::to_string(high));
  following = false;
}

void PowerEnergyFilterPopup::InputFieldChanged() {
  if (following) return;
  const auto number = [](const TextField& field, int otherwise) {
    return static_cast<float>(field.GetText().empty() ? otherwise : std::atoi(field.GetText().c_str()));
  };
  slider->SetValues(number(*minInputField, 0), number(*maxInputField, greatest));
}

void PowerEnergyFilterPopup::Reset() {
  slider->SetValues(0, static_cast<float>(greatest));
  RangeUpdated();
}

void PowerEnergyFilterPopup::DoneButtonPressed() {
  const int low = static_cast<int>(slider->Low()), high = static_cast<int>(slider->High());
  const bool all = low == 0 && high == greatest;
  if (filterController)
    filterController->SetRange(all ? std::vector<int>()
                                   : std::vector{low, high == greatest ? unlimited : high});
  Close();
}
