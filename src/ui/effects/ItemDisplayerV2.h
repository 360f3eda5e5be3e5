#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Tween.h"

class Text;

// A counter with its icon. It jumps when something reaches it, and can count on to a new number.
class ItemDisplayerV2 : public Component {
 public:
  Ref<Text> label;
  Ref<Object> icon;

  int64_t Quantity() const { return quantity; }
  void SetQuantity(int64_t value);
  void AddItem(int64_t amount);
  void CountTo(int64_t value, double seconds = 0.8);
  void Jump();

  void Bind(Binder& bind) override;

 private:
  void Show(int64_t value);
  int64_t quantity = 0, shown = 0;
  Tween counting, jump;
};
