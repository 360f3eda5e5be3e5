#include "store/shop/ThemesInfoPopup.h"

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<ThemesInfoPopup> registered;
constexpr const char* pages[] = {"A theme brings new things to say.", "Choose your words before a battle.",
                                 "Your opponent sees them, and your new looks."};
}  // namespace

void ThemesInfoPopup::Open() { CanvasOverlay::Instance()->Open<ThemesInfoPopup>("Shop/ThemesInfoPopup"); }

void ThemesInfoPopup::Bind(Binder& bind) {
  bind("picture", picture)("textLabel", textLabel)("nextButtonLabel", nextButtonLabel);
  bind.Action("NextButtonPressed", &ThemesInfoPopup::NextButtonPressed);
}

void ThemesInfoPopup::ShowPage() {
  picture->SetSprite("Taunts/themeHelp" + std::to_string(index + 1));
  textLabel->Show(pages[index]);
  nextButtonLabel->Show(index + 1 < std::size(pages) ? "Next" : "OK");
}

void ThemesInfoPopup::NextButtonPressed() {
  if (++index == std::size(pages)) return Close();
  ShowPage();
}
