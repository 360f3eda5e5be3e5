#include "collection/viewer/CardInfoModal.h"

#include <set>

#include "collection/viewer/InfoModalStatus.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/core/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "ui/effects/AlbumsData.h"

namespace {
struct FoldedPanels {
  std::set<int> ids;
};
}  // namespace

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
  arrow->rect.SetAngle(IsFolded() ? 90 : 0);
  SetLoaded(isLoaded);
  if (!shown) return;
  if (!isNew && wasShown) return Refresh();
  bannerImage->SetSprite("Collection/" + card->albumKey + "TitleBG");
  bannerGlow->color = AlbumsData::ColourOf(card->albumKey, AlbumsData::Shade::Light);
  LoadContent();
}

bool CardInfoModal::IsFolded() const { return world().Get<FoldedPanels>().ids.contains(id); }

void CardInfoModal::SetLoaded(bool value) {
  isLoaded = value;
  content->SetActive(isLoaded && !IsFolded());
}

void CardInfoModal::ToggleExpand() {
  auto& folded = world().Get<FoldedPanels>().ids;
  if (!folded.erase(id)) folded.insert(id);
  SetLoaded(isLoaded);
  TweenTo(arrow, Property::Rotation, IsFolded() ? 90 : 0, 0.15);
}
