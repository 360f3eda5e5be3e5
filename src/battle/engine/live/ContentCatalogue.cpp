#include "battle/engine/live/ContentCatalogue.h"

#include "operator/catalogue/Catalogue.h"

ContentCatalogue::ContentCatalogue(const Catalogue& content) {
  for (const auto& card : content.Cards())
    Add(RWCardModel::FromSyncArray(card->id, content.Record(*card, "en_GB"), 0));
}

void ContentCatalogue::Add(RWCardModel card) {
  albumOfCollection.emplace(card.collectionKey, card.albumKey);
  if (std::ranges::find(albums, card.albumKey) == albums.end()) albums.push_back(card.albumKey);
  const auto model = std::make_shared<RWCardModel>(std::move(card));
  byCode[model->code] = model;
  cards.push_back(model);
}

std::shared_ptr<const RWCardModel> ContentCatalogue::GetCardModelWithCode(const std::string& code) const {
  const auto found = byCode.find(code);
  return found == byCode.end() ? nullptr : found->second;
}

std::shared_ptr<const RWCardModel> ContentCatalogue::GetCardModel(int id) const {
  const auto found = std::ranges::find(cards, id, [](const auto& card) { return card->id; });
  return found == cards.end() ? nullptr : *found;
}

std::string ContentCatalogue::AlbumOf(const std::string& code) const {
  if (std::ranges::find(albums, code) != albums.end()) return code;
  const auto found = albumOfCollection.find(code);
  return found == albumOfCollection.end() ? "" : found->second;
}
