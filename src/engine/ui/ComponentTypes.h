#pragma once
#include <functional>
#include <string>

#include "engine/core/Object.h"
#include "engine/core/TypeName.h"

// The components that a layout can name. The engine's own widgets stand in Widgets.cpp; a class of the game
// registers itself beside its code:  static Registered<BuyPopup> registered;
class ComponentTypes {
 public:
  using Maker = std::function<Component&(Object&)>;
  static void Add(const std::string& name, Maker maker);
  static const Maker* Find(const std::string& name);

  template <class T>
  static void Add(const std::string& name = TypeName<T>()) {
    Add(name, [](Object& object) -> Component& { return object.Add<T>(); });
  }
};

template <class T>
struct Registered {
  Registered() { ComponentTypes::Add<T>(); }
};
