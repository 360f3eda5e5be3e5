#include "app/AppStaticData.h"

#include "engine/core/Object.h"
#include "engine/core/World.h"

AppStaticData& AppStaticData::Get() { return World::Current().Get<AppStaticData>(); }

void AppStaticData::ForgetPlayer() { static_cast<HandOver&>(*this) = {}; }

std::string AppStaticData::GetKeyValueFromDecryption(const std::string& key) const {
  const std::string* value = configuration.keys.Find(key);
  return value ? *value : "";
}
