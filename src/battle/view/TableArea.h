#pragma once
#include "engine/core/Object.h"

// Holds what lies on the table. On a tall phone, where there is room for it, all of that is larger.
class TableArea : public Component {
 public:
  void TakeRoom(float height);  // that others have left to it

  void OnRectChanged() override;
  void Start() override { OnRectChanged(); }

 private:
  float freed = 0;
};
