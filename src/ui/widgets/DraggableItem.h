#pragma once
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/ui/Pointer.h"

// Something that the player moves from slot to slot of a DragItemManager.
class DraggableItem : public Component, public DragHandler {
 public:
  int numericId = 0;
  std::string id;

  Event<DraggableItem&> dragFinished;
  Event<DraggableItem&, Vec2> dragged;  // where the finger is

  bool OnBeginDrag(Pointer&) override { return true; }
  void OnDrag(Pointer& pointer) override;
  void OnEndDrag(Pointer&) override { dragFinished(*this); }
};

class DraggableItemExtensions {
 public:
  static std::vector<int> GetIdsArray(const std::vector<DraggableItem*>& items);  // 0 for an empty entry
};
