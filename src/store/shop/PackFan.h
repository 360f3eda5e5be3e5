#pragma once
#include <array>
#include <string>

#include "cards/db/DatabaseManager.h"
#include "engine/core/Object.h"

class CardManagerView;
class ProductImage;
struct RWProduct;

// A pack before three of the cards that may be in it.
class PackFan : public Component {
 public:
  using Cards = std::array<CardModel, 3>;  // left, right, middle
  void Show(const RWProduct& pack);
  void Show(const std::string& picture, const Cards& cards);
  Rect PackPlace() const;  // on the screen
  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  Ref<CardManagerView> leftCard, middleCard, rightCard;
  Ref<ProductImage> packImage;
  std::array<std::pair<Vec2, float>, 3> places;  // of the cards, with their angles

  void FanOut(const Cards& cards);
};
