#include "cards/views/CardManagerObjectPool.h"

#include "engine/ui/ComponentTypes.h"

namespace {
Registered<CardManagerObjectPool> registered;
}

CardManagerView* CardManagerObjectPool::GetCardManager() {
  if (!instance) return nullptr;
  auto& waiting = instance->cardManagers;
  std::erase_if(waiting, [](const auto& view) { return !view; });
  if (waiting.empty()) return nullptr;
  CardManagerView* view = waiting.front().Get();
  waiting.erase(waiting.begin());
  return view;
}

void CardManagerObjectPool::AddCardManagerToPool(CardManagerView& view) {
  if (instance) instance->cardManagers.emplace_back(&view);
}

void CardManagerObjectPool::ClearCards() {
  if (!instance) return;
  for (const auto& view : std::exchange(instance->cardManagers, {})) {
    if (view) view->object().Destroy();
  }
}
