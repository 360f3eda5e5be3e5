#include "battle/view/CardBackView.h"

#include "battle/engine/records/GameStaticData.h"
#include "cards/ownership/RWDeck.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/images/ImageManager.h"

namespace {
Registered<CardBackView> registered;
}

void CardBackView::Bind(Binder& bind) {
  bind("cardBackImage", cardBackImage)("cardBackAlbumImage", cardBackAlbumImage);
}

void CardBackView::Show(const GameCard& card) {
  const std::string ofAlbum = "CardBacks/" + card.cardModel->albumKey;
  cardBackAlbumImage->SetSprite(ofAlbum + "_Icon");
  cardBackImage->standIn = ofAlbum + "_Back";
  const auto& owner = card.IsOpponents() ? GameStaticData::opponentData : GameStaticData::playerData;
  const std::string worn = owner ? owner->cardBack : "";
  const bool classic = worn.empty() || worn == DeckCosmetics::classicCardBack;
  ImageManager::LoadImageForKey(classic ? "" : DeckCosmetics::CardBackPicture(worn), cardBackImage);
}
