#include "app/AppStaticData.h"

#include "engine/core/Object.h"
#include "engine/core/World.h"

AppStaticData& AppStaticData::Get() { return World::Current().Get<AppStaticData>(); }

std::string AppStaticData::GetKeyValueFromDecryption(const std::string& key) const {
  const std::string* value = configuration.keys.Find(key);
  return value ? *value : "";
}
