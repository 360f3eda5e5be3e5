#include "gallery/showcase/ShowcaseCard.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gallery/showcase/ShowcasePopup.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<ShowcaseCard> registered;
}

void ShowcaseCard::Bind(Binder& bind) {
  bind("picture", picture)("frame", frame)("nameLabel", nameLabel)("factLabel", factLabel);
  bind.Action("CardPressed", &ShowcaseCard::CardPressed);
}

void ShowcaseCard::Show(const ShownCard& shown) {
  card = shown;
  nameLabel->SetText(card.name);
  factLabel->SetText(card.fact);
  frame->Get<Image>()->SetSprite("Cards/Frames/" + card.album + "_frame");
  ImageManager::LoadImageForKey(card.key, picture);
}

void ShowcaseCard::CardPressed() {
  CanvasOverlay::Instance()->Open<ShowcasePopup>("Showcase/ShowcasePopup").Show(card);
}
