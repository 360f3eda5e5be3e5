#pragma once
#include <string>
#include <vector>

#include "engine/core/Object.h"

class DraggableItem;

// A fixed row of slots, the children of "slots", each with room for one item. Items are put in another order
// by dragging: whoever is in the way swaps places.
class DragItemManager : public Component {
 public:
  static DragItemManager* Instance();  // the one on show

  Event<const std::vector<DraggableItem*>&> OnDraggablesUpdated;  // in the order of the slots, after a drag

  DraggableItem* Create();  // in the first empty slot; null, with an error, when there is no template or slot
  void Destroy();           // all items
  void ToggleUnusedSlots(bool shown);

  void Bind(Binder& bind) override;

 private:
  std::string itemTemplate;
  Ref<Object> slots;
  Timer update;

  static DraggableItem* ItemIn(const Object& slot);
  static void PutInto(DraggableItem& item, Object& slot);
  void Dragged(DraggableItem& item, Vec2 finger);
  void Finished(DraggableItem& item);
};
