#include "engine/ui/TextSprites.h"

#include "engine/data/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/ui/Assets.h"

namespace {
constexpr int MeasuredAt = 64;

TexturePtr Load(const std::string& name, int height) {
  const std::string path = name.find('/') == std::string::npos ? "Text/" + name : name;
  const auto* file = Assets::Find("sprites", path);
  try {
    if (file) return LoadPicture(file->string(), 0, height);
    LogError("no picture is named '{}'", path);
  } catch (const std::runtime_error& error) {
    LogError("{}", error.what());
  }
  return nullptr;
}
}  // namespace

float TextSprites::Aspect(const std::string& name) {
  const TexturePtr picture = Get(name, MeasuredAt);
  return picture ? static_cast<float>(picture->Width()) / static_cast<float>(picture->Height()) : 1;
}

TexturePtr TextSprites::Get(const std::string& name, int pixelHeight) {
  const auto [slot, isNew] = pictures.try_emplace({name, pixelHeight});
  if (isNew) slot->second = Load(name, pixelHeight);
  return slot->second;
}
