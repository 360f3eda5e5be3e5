#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/core/Object.h"

class Text;

// What a deck costs to play: a bar for each energy from 0 to "7 and more", and the averages.
class EnergyCurve : public Component {
 public:
  void Show(const CardList& deck);  // nulls are empty slots
  void Bind(Binder& bind) override;

 private:
  std::vector<Ref<Object>> bars;
  std::vector<Ref<Text>> counts;
  Ref<Text> averageEnergy, averagePower;
};
