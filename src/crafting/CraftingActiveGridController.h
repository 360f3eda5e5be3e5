#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/core/Object.h"

class DeckSelectedCardCell;

// The cards that a running job uses.
class CraftingActiveGridController : public Component {
 public:
  void SortCards(const std::vector<int>& cmids);

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  std::vector<Ref<DeckSelectedCardCell>> cells;
  CardList cellData;
};
