#include "social/profiles/ProfileSlot.h"

#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<ProfileSlot> registered;
}

void ProfileSlot::Bind(Binder& bind) {
  bind("filled", filled)("emptyOverlay", emptyOverlay);
  bind.Optional("picture", picture).Optional("card", card);
  bind.Action("SlotPressed", std::function([this](Object&) { pressed(); }));
}

void ProfileSlot::ShowPicture(const std::string& fileKey) {
  Show(true, true);
  ImageManager::LoadImageForKey(fileKey, picture);
}

void ProfileSlot::ShowCard(const CardModel& shown) {
  Show(true, shown != nullptr);
  if (shown) card->LoadCardModel(shown);
}

void ProfileSlot::ShowEmpty() { Show(true, false); }
void ProfileSlot::Hide() { Show(false, false); }

void ProfileSlot::Show(bool visible, bool isFilled) {
  auto& group = object().GetOrAdd<CanvasGroup>();
  group.opacity = visible ? 1 : 0;
  group.blocksTouches = group.takesInput = visible;
  filled->SetActive(isFilled);
  emptyOverlay->SetActive(!isFilled);
}
