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

void PowerEnergyFilterPopup::RangeUpdated() {
  if (typing) return;
  typing = true;
  minInputField->SetText(std::to_string(static_cast<int>(slider->Low())));
  const int high = static_cast<int>(slider->High());
  maxInputField->SetText(high == greatest ? "" : std::to_string(high));
  typing = false;
}

// The fields stay as they are while the player writes: "2" may become "25".
void PowerEnergyFilterPopup::InputFieldChanged() {
  if (typing) return;
  typing = true;
  const auto number = [](const TextField& field, int otherwise) {
    return static_cast<float>(field.GetText().empty() ? otherwise : std::atoi(field.GetText().c_str()));
  };
  slider->SetValues(number(*minInputField, 0), number(*maxInputField, greatest));
  typing = false;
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
