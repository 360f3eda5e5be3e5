#include "battle/engine/match/DatabaseCatalogue.h"

#include "cards/db/DatabaseManager.h"

std::shared_ptr<const RWCardModel> DatabaseCatalogue::GetCardModelWithCode(const std::string& code) const {
  return DatabaseManager::GetCardModelWithCode(code);
}

std::shared_ptr<const RWCardModel> DatabaseCatalogue::GetCardModel(int id) const {
  return DatabaseManager::GetCardModel(id);
}

std::string DatabaseCatalogue::AlbumOf(const std::string& code) const {
  const auto collection = DatabaseManager::GetCollectionWithCode(code);
  if (!collection) return "";
  if (collection->parent == 0) return code;
  const auto album = DatabaseManager::GetCollection(collection->parent);
  return album ? album->code : "";
}

std::vector<std::string> DatabaseCatalogue::Albums() const {
  std::vector<std::string> codes;
  for (const auto& album : DatabaseManager::GetAlbums()) codes.push_back(album->code);
  return codes;
}
