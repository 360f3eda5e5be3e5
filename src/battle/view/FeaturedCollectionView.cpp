#include "battle/view/FeaturedCollectionView.h"

#include "cards/db/DatabaseManager.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/images/ImageManager.h"

namespace {
Registered<FeaturedCollectionView> registered;
}

void FeaturedCollectionView::Bind(Binder& bind) { bind("logo", logo).Optional("bonusText", bonusText); }

void FeaturedCollectionView::Show(const RoundLozenge& round) {
  object().SetActive(false);
  ImageManager::GiveUp(*logo);
  const auto collection = DatabaseManager::GetCollectionWithCode(round.collectionKey);
  if (!collection || collection->parent == 0) return;
  if (bonusText) bonusText->SetText(fmt::format("{:+}", round.collectionBoost));
  ImageManager::LoadImageForKey(
      collection->GetAsset("team_logo") + "_r", logo,
      [this](const TexturePtr& picture) { object().SetActive(picture != nullptr); });
}
