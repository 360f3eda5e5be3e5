#pragma once
#include <string>
#include <variant>

#include "engine/core/Object.h"
#include "engine/data/OrderedMap.h"
#include "engine/draw/Color.h"

// Shares of a whole, such as the cards of a deck by rarity.
class PieChart : public Component {
 public:
  // A wedge has a colour, or a picture of assets/sprites/DeckBuilding.
  using Colours = OrderedMap<std::string, std::variant<Color, std::string>>;

  // The labels show the localised names, or else the counts.
  void SetPieChartValues(const OrderedMap<std::string, int>& values, const Colours& colours, bool showKeys);

  void Bind(Binder& bind) override;

 private:
  static constexpr float labelDistance = 110;  // from the centre
  void AddWedge(float start, const std::variant<Color, std::string>& look);
  void AddLabel(float middle, bool alone, const std::string& text);

  Ref<Object> wedgeTemplate, labelTemplate;
};
