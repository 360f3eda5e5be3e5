#include "battle/view/FeaturedCollectionView.h"

#include "cards/db/DatabaseManager.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/effects/AlbumsData.h"
#include "ui/images/ImageManager.h"

namespace {
Registered<FeaturedCollectionView> registered;

Color BonusColour(const std::string& album) {
  return album == "LOL" ? Color::White() : Color::Hex(album == "PAL" ? "#F05400" : "#301936");
}
}  // namespace

void FeaturedCollectionView::Bind(Binder& bind) {
  bind("logo", logo).Optional("bonusBadge", bonusBadge).Optional("bonusText", bonusText);
}

void FeaturedCollectionView::Show(const RoundLozenge& round) {
  object().SetActive(false);
  ImageManager::GiveUp(*logo);
  const auto collection = DatabaseManager::GetCollectionWithCode(round.collectionKey);
  if (!collection || collection->parent == 0) return;
  if (bonusText) {
    bonusText->SetText(fmt::format("{:+}", round.collectionBoost));
    bonusText->color = BonusColour(round.albumKey);
    const auto ground = round.albumKey == "LOL" ? AlbumsData::Shade::Deep : AlbumsData::Shade::Light;
    bonusBadge->SetFill(AlbumsData::ColourOf(round.albumKey, ground));
  }
  ImageManager::LoadImageForKey(
      collection->GetAsset("team_logo") + "_r", logo,
      [this](const TexturePtr& picture) { object().SetActive(picture != nullptr); });
}
