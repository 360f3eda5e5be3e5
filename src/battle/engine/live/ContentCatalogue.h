#pragma once
#include <map>
#include <unordered_map>

#include "battle/engine/rules/BattleCatalogue.h"

class Catalogue;

// Cards for battles without a card database: those of the operator's content, or any others.
class ContentCatalogue : public BattleCatalogue {
 public:
  std::vector<std::string> albums;
  std::vector<std::shared_ptr<const RWCardModel>> cards;

  ContentCatalogue() = default;
  explicit ContentCatalogue(const Catalogue& content);
  void Add(RWCardModel card);

  std::shared_ptr<const RWCardModel> GetCardModelWithCode(const std::string& code) const override;
  std::shared_ptr<const RWCardModel> GetCardModel(int id) const override;
  std::string AlbumOf(const std::string& code) const override;
  std::vector<std::string> Albums() const override { return albums; }

 private:
  std::unordered_map<std::string, std::shared_ptr<const RWCardModel>> byCode;
  std::map<std::string, std::string> albumOfCollection;
};
