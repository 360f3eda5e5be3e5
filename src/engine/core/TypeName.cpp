#include "engine/core/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

std::string TypeName(const std::type_info& type) {
  const std::unique_ptr<char, decltype(&std::free)> name(
      abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), &std::free);
  const std::string full = name ? name.get() : type.name();
  const size_t scope = full.rfind("::", full.find('<'));
  return scope == std::string::npos ? full : full.substr(scope + 2);
}
