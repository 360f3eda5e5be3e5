#pragma once
#include <string>
#include <vector>

#include "ui/widgets/Carry.h"

// Something that the player moves from slot to slot of a DragItemManager.
class DraggableItem : public Carry {
 public:
  int numericId = 0;
  std::string id;

  Event<DraggableItem&> dragFinished;
  Event<DraggableItem&, Vec2> dragged;  // where the finger is

  void Awake() override;
  void OnDrag(Pointer& pointer) override;

 protected:
  bool FreeToGo(Vec2) const override { return true; }
};

class DraggableItemExtensions {
 public:
  static std::vector<int> GetIdsArray(const std::vector<DraggableItem*>& items);  // 0 for an empty entry
};
