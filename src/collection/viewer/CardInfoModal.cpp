#include "collection/viewer/CardInfoModal.h"

#include "collection/viewer/InfoModalStatus.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "ui/effects/AlbumsData.h"

void CardInfoModal::Bind(Binder& bind) {
  bind("content", content)("bannerImage", bannerImage)("bannerGlow", bannerGlow)("arrow", arrow)(
      "expandButton", expandButton);
}

void CardInfoModal::Awake() { expandButton->clicked.Add(this, &CardInfoModal::ToggleExpand); }

void CardInfoModal::Initialise(const CardModel& card) {
  const bool isNew = card != cardModel;
  cardModel = card;
  const bool shown = card && HasContent(*card) && InfoModalStatus::GetState(id);
  const bool wasShown = object().ActiveSelf();
  object().SetActive(shown);
  if (!shown || (!isNew && wasShown)) return;
  bannerImage->SetSprite("Collection/" + card->albumKey + "TitleBG");
  bannerGlow->color = AlbumsData::ColourOf(card->albumKey, AlbumsData::Shade::Light);
  LoadContent();
}

void CardInfoModal::ToggleExpand() {
  expanded = !expanded;
  content->SetActive(expanded);
  TweenTo(arrow, Property::Rotation, expanded ? 0 : 90, 0.15);
}
