#pragma once
#include <memory>
#include <stdexcept>

// The one implementation of an interface that a higher layer provides.
template <class Interface>
class Installed {
 public:
  Interface& Get(const char* name) const {
    if (!instance)
      throw std::logic_error(std::string(name) + " is not installed: call InstallPlatform first");
    return *instance;
  }
  void Set(std::unique_ptr<Interface> implementation) { instance = std::move(implementation); }

 private:
  std::unique_ptr<Interface> instance;
};
