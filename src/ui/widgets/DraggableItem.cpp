#include "ui/widgets/DraggableItem.h"

#include "engine/core/Object.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<DraggableItem> registered;
}

void DraggableItem::OnDrag(Pointer& pointer) {
  const Vec3 place = object().rect.Position();
  object().rect.SetPosition({place.x + pointer.delta.x, place.y + pointer.delta.y, place.z});
  dragged(*this, pointer.position);
}

std::vector<int> DraggableItemExtensions::GetIdsArray(const std::vector<DraggableItem*>& items) {
  std::vector<int> ids;
  for (const DraggableItem* item : items) ids.push_back(item ? item->numericId : 0);
  return ids;
}
