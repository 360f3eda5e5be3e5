#include "cards/lists/CollectionHeader.h"

#include "app/Localised.h"
#include "cards/lists/CollectionInfoPopup.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Text.h"
#include "ui/effects/AlbumsData.h"
#include "ui/images/ImageManager.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<CollectionHeader> registered;
}

void CollectionHeader::Bind(Binder& bind) {
  bind("collectionLogo", collectionLogo)("albumBg", albumBg)("progressBar", progressBar);
  bind("collectionName", collectionName)("collectionCountLabel", collectionCountLabel);
  bind("infoButton", infoButton);
  bind.Action("InfoButtonPressed", &CollectionHeader::InfoButtonPressed);
}

void CollectionHeader::ResetCell() {
  collection = nullptr;
  infoButton->SetActive(false);
  ImageManager::LoadImageForKey("", collectionLogo);
}

void CollectionHeader::SetCollection(std::shared_ptr<const RWCollection> newCollection) {
  if (collection == newCollection) return ShowCount();
  ResetCell();
  collection = std::move(newCollection);
  if (const auto album = DatabaseManager::GetCollection(collection->parent)) ShowAlbum(album->code);
  collectionName->SetText(collection->name);
  infoButton->SetActive(!collection->description.empty());
  ShowCount();
}

void CollectionHeader::ShowAlbum(const std::string& albumKey) {
  albumBg->SetSprite("Collection/" + albumKey + "TitleBG");
  progressBar->color = AlbumsData::ColourOf(albumKey, AlbumsData::Shade::Light);
  collectionName->look.gradient =
      TextGradient::Vertical(Color::White(), AlbumsData::ColourOf(albumKey, AlbumsData::Shade::Light));
}

void CollectionHeader::ShowCount() {
  if (!collection) return;
  const CardList cards = DatabaseManager::GetAllCardsInCollection(collection->id);
  const auto manager = CardSummaryManager::Instance();
  const int owned = manager ? manager->OwnedCountForCollection(cards) : 0;
  collectionCountLabel->SetText(Localised::Of("[NUMBER] out of [NUMBER] collect", owned, cards.size()));
  progressBar->object().SetActive(owned > 0);
  const float part = cards.empty() ? 0 : static_cast<float>(owned) / static_cast<float>(cards.size());
  progressBar->object().rect.SetAnchors({0, 0}, {part, 1});
}

void CollectionHeader::ShowCell() {
  if (collection) ImageManager::LoadImageForKey(collection->GetAsset("team_logo") + "_r", collectionLogo);
}

void CollectionHeader::InfoButtonPressed() {
  auto& popup = CanvasOverlay::Instance()->Open<CollectionInfoPopup>("CollectionInfoPopup");
  popup.collectionNameLabel->SetText(collection->name);
  popup.collectionInfoLabel->SetText(collection->description);
}
