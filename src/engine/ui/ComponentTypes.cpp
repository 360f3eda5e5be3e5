#include "engine/ui/ComponentTypes.h"

#include "engine/ui/Widgets.h"

namespace {
std::unordered_map<std::string, ComponentTypes::Type>& Types() {
  static std::unordered_map<std::string, ComponentTypes::Type> types;
  return types;
}
}  // namespace

void ComponentTypes::Add(Type type) {
  const std::string name = type.name;
  Types()[name] = std::move(type);
}

const ComponentTypes::Type* ComponentTypes::Find(const std::string& name) {
  static const bool widgets = (AddWidgets(), true);
  const auto found = Types().find(name);
  return widgets && found != Types().end() ? &found->second : nullptr;
}
