#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Tween.h"

class Text;

// A counter with its icon, which jumps when something reaches it.
class ItemDisplayerV2 : public Component {
 public:
  Ref<Text> label;
  Ref<Object> icon;

  int64_t Quantity() const { return quantity; }
  void SetQuantity(int64_t value);
  void AddItem(int64_t amount);
  void Jump();

  void Bind(Binder& bind) override;

 private:
  int64_t quantity = 0;
  Tween jump;
};
