#include "engine/ui/ComponentTypes.h"

#include <unordered_map>

namespace {
std::unordered_map<std::string, ComponentTypes::Maker>& Types() {
  static std::unordered_map<std::string, ComponentTypes::Maker> types;
  return types;
}
}  // namespace

void ComponentTypes::Add(const std::string& name, Maker maker) { Types()[name] = std::move(maker); }

const ComponentTypes::Maker* ComponentTypes::Find(const std::string& name) {
  const auto found = Types().find(name);
  return found == Types().end() ? nullptr : &found->second;
}
