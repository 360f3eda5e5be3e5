#include "social/profiles/ProfileNameColourPopup.h"

#include "account/Customer.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "ui/overlay/LoadingView.h"

namespace {

Registered<ProfileNameColourPopup> registered;

// All of them can be read on any background.
constexpr const char* colours[] = {
    CustomerProfile::usualColour, "FFFFFF", "85E997", "6FE8E0", "7FC8FF", "C9B0FF", "FF9FD0", "FF9A78"};

}  // namespace

void ProfileNameColourPopup::Bind(Binder& bind) {
  bind("nameLabel", nameLabel)("options", options)("resetButton", resetButton);
  bind.Action("ResetButtonPressed", &ProfileNameColourPopup::ResetButtonPressed);
  bind.Action("DoneButtonPressed", &ProfileNameColourPopup::DoneButtonPressed);
}

ProfileNameColourPopup& ProfileNameColourPopup::Open(const CustomerProfile& profile) {
  auto& popup = CanvasOverlay::Instance()->Open<ProfileNameColourPopup>("Profile/ProfileNameColourPopup");
  popup.nameLabel->SetText(Customer::Instance()->ShownNickname());
  for (size_t i = 0; i < std::size(colours); ++i) {
    Object& option = Templates::Create("Profile/NameColour", *popup.options);
    option.Find("swatch")->Get<Panel>()->color = Color::Hex(colours[i]);
    option.Get<Button>()->clicked.Add(&popup, [&popup, i] { popup.ColourOptionButtonPressed(i); });
  }
  const auto* current = std::ranges::find(colours, profile.nameColor);
  popup.ColourOptionButtonPressed(current == std::end(colours) ? 0 : current - colours);
  return popup;
}

void ProfileNameColourPopup::ColourOptionButtonPressed(size_t option) {
  colourOptionSelected = option;
  nameLabel->color = Color::Hex(colours[option]);
  resetButton->SetActive(option > 0);
  for (size_t i = 0; i < options->ChildCount(); ++i)
    options->Child(i).Find("chosenMark")->SetActive(i == option);
}

void ProfileNameColourPopup::DoneButtonPressed() {
  const std::string colour = colours[colourOptionSelected];
  Send<CustomerProfileNicknameColourRequest>(Customer::Instance()->custId, colour)
      .Then(this, [this, colour, loading = LoadingView()](const auto& request) {
        if (!request->succeeded) return;
        chosen(colour);
        Close();
      });
}
