#include "app/SceneVariableManager.h"

#include "engine/core/World.h"

SceneVariableManager& SceneVariableManager::Get() { return World::Current().Get<SceneVariableManager>(); }
