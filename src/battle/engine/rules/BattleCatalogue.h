#pragma once
#include "cards/model/RWCardModel.h"

// What a battle asks the card catalogue.
class BattleCatalogue {
 public:
  virtual ~BattleCatalogue() = default;
  // Null when there is no such card.
  virtual std::shared_ptr<const RWCardModel> GetCardModelWithCode(const std::string& code) const = 0;
  virtual std::shared_ptr<const RWCardModel> GetCardModel(int id) const = 0;
  // The album of a collection; an album is its own. Empty for any other code.
  virtual std::string AlbumOf(const std::string& code) const = 0;
  // The codes of all albums, in display order.
  virtual std::vector<std::string> Albums() const = 0;
};
