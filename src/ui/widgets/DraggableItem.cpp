#include "ui/widgets/DraggableItem.h"

#include "engine/core/Object.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<DraggableItem> registered;
}

void DraggableItem::Awake() {
  Carry::Awake();
  released.Add(this, [this] { dragFinished(*this); });
}

void DraggableItem::OnDrag(Pointer& pointer) {
  Carry::OnDrag(pointer);
  if (Carried()) dragged(*this, pointer.position);
}

std::vector<int> DraggableItemExtensions::GetIdsArray(const std::vector<DraggableItem*>& items) {
  std::vector<int> ids;
  for (const DraggableItem* item : items) ids.push_back(item ? item->numericId : 0);
  return ids;
}
