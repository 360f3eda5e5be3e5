#include "cards/views/CardPreloader.h"

#include "ui/images/ImageManager.h"

void CardPreloader::PreloadCard(CardModel card, const std::string& cardModelCode) {
  if (!card && !cardModelCode.empty()) card = DatabaseManager::GetCardModelWithCode(cardModelCode);
  if (card) LoadCard(*card);
}

void CardPreloader::LoadCard(const RWCardModel& card) {
  ImageManager::LoadImageForKey(card.GetAsset("img"));
  const auto collection = DatabaseManager::GetCollection(card.cid);
  if (collection) ImageManager::LoadImageForKey(collection->GetAsset("team_logo"));
}
