#include "settings/LanguageMessagePopup.h"

#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "services/Services.h"
#include "settings/LanguagePopup.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<LanguageMessagePopup> registered;
}

bool LanguageMessagePopup::ShowOnce() {
  Preferences& device = Services::Current().preferences;
  const bool isDue = device.Has(LocalisationManager::tellsLanguage);
  device.Delete(LocalisationManager::tellsLanguage);
  if (isDue) CanvasOverlay::Instance()->Open<LanguageMessagePopup>("LanguageMessagePopup");
  return isDue;
}

void LanguageMessagePopup::Bind(Binder& bind) {
  bind("titleLabel", titleLabel);
  bind.Action("LanguagePressed", [this](Object&) {
    LanguagePopup::Open();
    Close();
  });
}

// One greeting after another, the player's own last.
void LanguageMessagePopup::Opened() {
  titleLabel->SetText(Localised::Of("We speak English"));
  const std::string own = LocalisationManager::Get().languageKey.substr(0, 2);
  double delay = 0.2;
  const auto greet = [&](const std::string& language) {
    Object& greeting = *object().Find(language);
    greeting.rect.SetScale(0);
    TweenTo(greeting, Property::Scale, 1, 0.3).Ease(Easing::OutBack).Delay(delay);
    delay += 0.05;
  };
  for (const char* language : {"en", "es", "it", "pt", "fr", "de"})
    if (language != own) greet(language);
  greet(own);
  for (Object* part : {object().Find(own), object().Find(own)->Find("tail")})
    part->Get<Graphic>()->color = Theme::Get().ColorOf("accent");
}
