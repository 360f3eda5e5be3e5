#include "store/shop/ThemesInfoPopup.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "services/Services.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<ThemesInfoPopup> registered;
constexpr const char* pages[] = {"A theme brings new things to say.",
                                 "In a battle, tap your picture to say them.",
                                 "Your opponent sees them, and your new looks."};

void RememberViewed(bool viewed) {
  if (const Customer* player = Customer::Instance())
    Services::Current().preferences.SetInt(player->custId + "_viewed_themes_tutorial", viewed);
}
}  // namespace

void ThemesInfoPopup::Open() { CanvasOverlay::Instance()->Open<ThemesInfoPopup>("Shop/ThemesInfoPopup"); }

void ThemesInfoPopup::Bind(Binder& bind) {
  bind("popupOne", popupOne)("popupTwo", popupTwo);
  bind("picture", picture)("textLabel", textLabel)("nextButtonLabel", nextButtonLabel);
  bind.Action("ShowInfoPopup", &ThemesInfoPopup::ShowInfoPopup);
  bind.Action("DoNotShowInfoPopup", &ThemesInfoPopup::DoNotShowInfoPopup);
  bind.Action("NextButtonPressed", &ThemesInfoPopup::NextButtonPressed);
}

void ThemesInfoPopup::ShowInfoPopup() {
  popupOne->SetActive(false);
  popupTwo->SetActive(true);
  ShowPage();
}

void ThemesInfoPopup::DoNotShowInfoPopup() {
  RememberViewed(false);
  Close();
}

void ThemesInfoPopup::ShowPage() {
  picture->SetSprite("Taunts/themeHelp" + std::to_string(index + 1));
  textLabel->Show(pages[index]);
  nextButtonLabel->Show(index + 1 < std::size(pages) ? "Next" : "OK");
}

void ThemesInfoPopup::NextButtonPressed() {
  if (++index < std::size(pages)) return ShowPage();
  RememberViewed(true);
  Close();
}
