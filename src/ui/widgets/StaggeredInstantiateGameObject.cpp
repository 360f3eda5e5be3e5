#include "ui/widgets/StaggeredInstantiateGameObject.h"

#include "engine/core/Binder.h"
#include "engine/data/Log.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"

namespace {
Registered<StaggeredInstantiateGameObject> registered;
}

void StaggeredInstantiateGameObject::Bind(Binder& bind) {
  bind.Value("resource", resource).Value("objectsToLoadPerFrame", objectsToLoadPerFrame);
}

void StaggeredInstantiateGameObject::InstantiateObjects(int count, Vec3 position, Object& parent) {
  if (isLoading) {
    LogWarning("Already loading objects, can't complete another request to load objects");
    return;
  }
  created.clear();
  isLoading = StartRoutine(Load(count, position, parent)).Running();
}

Routine StaggeredInstantiateGameObject::Load(int count, Vec3 position, Ref<Object> parent) {
  for (int made = 0; made < count && parent; ++made) {
    if (made > 0 && made % std::max(1, objectsToLoadPerFrame) == 0) co_await NextFrame();
    if (!parent) break;
    Object& copy = Templates::Create(resource, *parent);
    copy.rect.SetPosition(position);
    created.push_back(copy);
  }
  isLoading = false;
}
