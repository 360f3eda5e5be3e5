#include "ui/widgets/DragItemManager.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/core/World.h"
#include "engine/data/Log.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "ui/widgets/DraggableItem.h"

namespace {
Registered<DragItemManager> registered;
}

DragItemManager* DragItemManager::Instance() { return World::Current().Find<DragItemManager>(); }

void DragItemManager::Bind(Binder& bind) {
  bind("slots", slots);
  bind.Value("itemTemplate", itemTemplate);
}

DraggableItem* DragItemManager::ItemIn(const Object& slot) { return slot.GetInChildren<DraggableItem>(); }

void DragItemManager::PutInto(DraggableItem& item, Object& slot) {
  item.object().SetParent(slot);
  TweenTo(item, Property::LocalPosition, {0, 0, 0}, 0.15);
}

DraggableItem* DragItemManager::Create() {
  for (auto& slot : slots->Children()) {
    if (itemTemplate.empty()) break;
    if (ItemIn(*slot)) continue;
    slot->SetActive(true);
    auto& item = Templates::Create<DraggableItem>(itemTemplate, *slot);
    item.dragged.Add(this, &DragItemManager::Dragged);
    item.dragFinished.Add(this, &DragItemManager::Finished);
    return &item;
  }
  LogError("DragItemManager: {}", itemTemplate.empty() ? "there is no item template" : "all slots are taken");
  return nullptr;
}

void DragItemManager::Destroy() {
  for (auto& slot : slots->Children()) {
    DraggableItem* item = ItemIn(*slot);
    if (!item) continue;
    item->object().SetParent(object());  // its slot is free at once
    item->object().SetActive(false);
    item->object().Destroy();
  }
}

void DragItemManager::ToggleUnusedSlots(bool shown) {
  for (auto& slot : slots->Children()) {
    if (!ItemIn(*slot)) slot->SetActive(shown);
  }
}

void DragItemManager::Dragged(DraggableItem& item, Vec2 finger) {
  Object& own = *item.object().Parent();
  for (auto& slot : slots->Children()) {
    const Rect place = slot->rect.WorldRect();
    if (slot.get() == &own || !slot->ActiveInHierarchy() || !place.Contains(finger)) continue;
    if (DraggableItem* other = ItemIn(*slot)) PutInto(*other, own);
    item.object().SetParent(*slot);
    return;
  }
}

void DragItemManager::Finished(DraggableItem&) {
  update.Cancel();
  update = After(0.01, [this] {
    std::vector<DraggableItem*> items;
    for (auto& slot : slots->Children()) {
      if (DraggableItem* one = ItemIn(*slot)) items.push_back(one);
    }
    OnDraggablesUpdated(items);
  });
}
