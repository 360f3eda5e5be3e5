#pragma once
#include <functional>
#include <string>
#include <type_traits>

#include "engine/core/Object.h"
#include "engine/core/TypeName.h"
#include "engine/ui/Markup.h"

// The components that a layout can name. The engine's own widgets stand in Widgets.cpp; a class of the game
// registers itself beside its code:  static Registered<BuyPopup> registered;
class ComponentTypes {
 public:
  struct Type {
    std::string name;
    std::function<Component&(Object&)> make;
    // Of one that is written as a table in its object's element.
    ReadsMarkup* (*reader)(Component&) = nullptr;
  };

  static void Add(Type type);
  static const Type* Find(const std::string& name);  // the address stays

  template <class T>
  static void Add(const std::string& name = TypeName<T>()) {
    Type type{.name = name, .make = [](Object& object) -> Component& { return object.Add<T>(); }};
    if constexpr (std::is_base_of_v<ReadsMarkup, T>) {
      type.reader = [](Component& component) -> ReadsMarkup* { return &static_cast<T&>(component); };
    }
    Add(std::move(type));
  }
};

template <class T>
struct Registered {
  Registered() { ComponentTypes::Add<T>(); }
};
