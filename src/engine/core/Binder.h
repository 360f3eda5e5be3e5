#pragma once
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Object.h"
#include "engine/draw/Color.h"

// Joins a class to its layout: the parts it names, the actions it offers, the values the layout sets.
//
//   void BuyPopup::Bind(Binder& bind) {
//     bind("title", title)("buyButton", buyButton);
//     bind.Action("BuyPressed", &BuyPopup::BuyPressed);
//     bind.Value("delay", delay);
//   }
//
// A part that is missing or of another type is an error that names it.
class Binder {
 public:
  // Values by name that the layout gives to the component; none when a clone is bound.
  using Attributes = std::function<const char*(const char* name)>;

  explicit Binder(Component& component, Attributes attributes = {})
      : component(component), root(component.object()), attributes(std::move(attributes)) {}

  template <class T>
  Binder& operator()(const char* id, Ref<T>& part) {
    part = Part<T>(id);
    if (!part) Missing(id);
    return *this;
  }
  // Left empty when the layout doesn't have it.
  template <class T>
  Binder& Optional(const char* id, Ref<T>& part) {
    part = Part<T>(id);
    return *this;
  }
  // All parts of that name, in the order of the layout.
  template <class T>
  Binder& operator()(const char* id, std::vector<Ref<T>>& parts) {
    parts.clear();
    root.Visit([&](Object& object) {
      if (object.name == id && &object != &root) parts.push_back(As<T>(object, id));
    });
    if (parts.empty()) Missing(id);
    return *this;
  }

  template <class Owner>
  Binder& Action(const char* method, void (Owner::*function)()) {
    return Action(method, [owner = Self<Owner>(), function](Object&) {
      if (owner) (owner.Get()->*function)();
    });
  }
  template <class Owner>
  Binder& Action(const char* method, void (Owner::*function)(Object& sender)) {
    return Action(method, [owner = Self<Owner>(), function](Object& sender) {
      if (owner) (owner.Get()->*function)(sender);
    });
  }
  Binder& Action(const char* method, std::function<void(Object&)> call);

  template <class T>
  Binder& Value(const char* name, T& value) {
    if (const char* text = attributes ? attributes(name) : nullptr) Parse(name, text, value);
    return *this;
  }

  // One of a few words, in the order of the enumeration.
  template <class Enum>
  Binder& Choice(const char* name, Enum& value, std::initializer_list<const char*> words) {
    if (const char* text = attributes ? attributes(name) : nullptr) {
      value = static_cast<Enum>(Choose(name, text, words));
    }
    return *this;
  }

  // Reading of single values, also used for the layout's own attributes. Each throws what is wrong with the
  // text.
  static void Parse(const char* name, std::string_view text, std::string& value);
  static void Parse(const char* name, std::string_view text, bool& value);
  static void Parse(const char* name, std::string_view text, int& value);
  static void Parse(const char* name, std::string_view text, float& value);
  static void Parse(const char* name, std::string_view text, double& value);
  static void Parse(const char* name, std::string_view text, Vec2& value);  // "4 8", or "4" for both
  static void Parse(const char* name, std::string_view text, Color& value);
  static void Parse(const char* name, std::string_view text, std::vector<std::string>& value);  // "a, b"
  static void Parse(const char* name, std::string_view text, std::vector<float>& value);
  static void Parse(const char* name, std::string_view text, std::vector<Color>& value);
  static int Choose(const char* name, std::string_view text, std::initializer_list<const char*> words);

 private:
  // A Ref: a part may be moved or cloned to where it outlives the class that bound it.
  template <class Owner>
  Ref<Owner> Self() {
    return static_cast<Owner*>(&component);
  }
  template <class T>
  T* Part(const char* id) {
    Object* object = Lookup(id);
    return object ? As<T>(*object, id) : nullptr;
  }
  template <class T>
  static T* As(Object& object, const char* id) {
    if constexpr (std::is_same_v<T, Object>) {
      return &object;
    } else {
      T* component = object.Get<T>();
      if (!component) WrongType(id, object, typeid(T));
      return component;
    }
  }
  Object* Lookup(const char* id);
  [[noreturn]] void Missing(const char* id) const;
  [[noreturn]] static void WrongType(const char* id, const Object& object, const std::type_info& type);

  Component& component;
  Object& root;
  Attributes attributes;
  std::unordered_map<std::string_view, Object*> parts;  // the nearest of each name; read at the first lookup
};
