#pragma once
#include "battle/engine/rules/BattleCatalogue.h"

// The battle's view of the card database on the device.
class DatabaseCatalogue : public BattleCatalogue {
 public:
  std::shared_ptr<const RWCardModel> GetCardModelWithCode(const std::string& code) const override;
  std::shared_ptr<const RWCardModel> GetCardModel(int id) const override;
  std::string AlbumOf(const std::string& code) const override;
  std::vector<std::string> Albums() const override;
};
