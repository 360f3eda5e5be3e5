#include "home/FeatureUnlockedPopup.h"

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "home/HomeUnlocks.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<FeatureUnlockedPopup> registered;
}

void FeatureUnlockedPopup::Open(const HomeUnlock& unlock) {
  auto& popup = CanvasOverlay::Instance()->Open<FeatureUnlockedPopup>("Home/FeatureUnlockedPopup");
  popup.unlock = &unlock;
  popup.titleLabel->Show(unlock.title);
  popup.joyLabel->Show(unlock.joy);
  popup.picture->SetSprite(unlock.picture);
}

void FeatureUnlockedPopup::Bind(Binder& bind) {
  bind("titleLabel", titleLabel)("joyLabel", joyLabel)("picture", picture);
  bind.Action("EnterPressed", &FeatureUnlockedPopup::EnterPressed);
}

void FeatureUnlockedPopup::EnterPressed() {
  Close();
  unlock->enter();
}
