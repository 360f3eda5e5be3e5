/*
 * Builds objects from layout files, for templates below a parent and for scenes into their root. A
 * template is built asleep and woken only when it is complete, whereas scenes are filled in place.
 * InstallScenes hands the world two functions, through which it finds and builds scenes by name.
 */
#include "engine/ui/Templates.h"

#include "engine/data/Log.h"
#include "engine/ui/Assets.h"
#include "engine/ui/LayoutFile.h"

namespace {
std::string_view Plain(std::string_view path) {
  constexpr std::string_view prefix = "prefabs/";
  const bool prefixed = path.size() > prefix.size() &&
                        std::equal(prefix.begin(), prefix.end(), path.begin(), [](char a, char b) {
                          return a == std::tolower(static_cast<unsigned char>(b));
                        });
  return prefixed ? path.substr(prefix.size()) : path;
}
}  // namespace

bool Templates::Exists(const std::string& path) { return Assets::Find("templates", Plain(path)); }

Object& Templates::Create(const std::string& path, Object& parent) {
  const LayoutFile& file = LayoutFile::Get("templates", std::string(Plain(path)));
  Object& object = parent.AddSleepingChild(file.Name());
  try {
    file.Build(object);
  } catch (...) {
    // A half-built object mustn't stay below the parent; the error goes on to the caller.
    object.Destroy();
    throw;
  }
  // Below a sleeping parent it stays asleep too.
  if (!parent.Asleep()) object.Wake();
  return object;
}

void Templates::BuildScene(const std::string& name, Object& root) {
  LayoutFile::Get("scenes", name).Build(root);
}

void Templates::InstallScenes(World& world) {
  world.scenes.exists = [](const std::string& name) { return Assets::Find("scenes", name) != nullptr; };
  world.scenes.build = [](const std::string& name, Object& root) {
    try {
      BuildScene(name, root);
    } catch (const std::exception& error) {
      // What was built before the error stays in the root.
      LogError("{}", error.what());
    }
  };
}
