#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/RectTransform.h"

// A named node of the scene tree. Parents own children; everyone else holds a Ref.
class Object : public Referable {
 public:
  // A function that a layout names for something that happens on an object: click="BuyPressed".
  struct Action {
    std::string event;
    std::string method;
    std::function<void(Object& sender)> call;
  };

  Object(World& world, std::string name, bool asleep = false);
  ~Object();
  Object(const Object&) = delete;

  std::string name;
  std::string tag;
  RectTransform rect{*this};
  std::vector<Action> actions;

  World& world() const { return *home; }

  // --- Tree ---
  Object& AddChild(std::string childName);
  Object* Parent() const { return parent; }
  size_t ChildCount() const { return children.size(); }
  Object& Child(size_t index) const { return *children[index]; }
  Object* FirstChild() const { return children.empty() ? nullptr : children.front().get(); }
  // By name among the children, or by a path such as "Panel/Title"; also inactive ones.
  Object* Child(std::string_view path) const;
  // The nearest descendant of that name.
  Object* Find(std::string_view descendant) const;
  const std::vector<std::unique_ptr<Object>>& Children() const { return children; }

  // Keeping the place means that it stays where it is on the screen.
  void SetParent(Object& newParent, bool keepPlace = true);
  size_t SiblingIndex() const;
  void SetSiblingIndex(size_t index);
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  void SetAsLastSibling() { SetSiblingIndex(SIZE_MAX); }
  bool IsInside(const Object& ancestor) const;

  // --- Showing ---
  // The own flag and whether it can be seen are two questions: a parent may be hidden.
  bool ActiveSelf() const { return active; }
  bool ActiveInHierarchy() const { return shown; }
  // Game time. What is hidden and shown again at once, as a list does with its cells, has never gone.
  double ShownSince() const { return shownSince; }
  void CountAsNew();  // with all below it: it has come to where something else was
  void SetActive(bool value);

  // --- Components ---
  template <class T, class... Arguments>
  T& Add(Arguments&&... arguments) {
    auto component = std::make_unique<T>(std::forward<Arguments>(arguments)...);
    T& added = *component;
    if constexpr (std::is_copy_constructible_v<T>) {
      added.copy = [](const Component& from) -> std::unique_ptr<Component> {
        return std::make_unique<T>(static_cast<const T&>(from));
      };
    }
    Attach(std::move(component));
    return added;
  }
  template <class T>
  T* Get() const {
    for (auto& component : components) {
      if (auto* found = dynamic_cast<T*>(component.get())) return found;
    }
    return nullptr;
  }
  template <class T>
  T& GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
  }
  // These look at the object itself first.
  template <class T>
  T* GetInParent() const {
    for (const Object* object = this; object; object = object->parent) {
      if (T* found = object->Get<T>()) return found;
    }
    return nullptr;
  }
  template <class T>
  T* GetInChildren(bool alsoInactive = true) const {
    if (!alsoInactive && !shown) return nullptr;
    if (T* found = Get<T>()) return found;
    for (auto& child : children) {
      if (T* found = child->GetInChildren<T>(alsoInactive)) return found;
    }
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetAllInChildren(bool alsoInactive = true) const {
    std::vector<T*> found;
    Visit([&](Object& object) {
      if (!alsoInactive && !object.shown) return;
      for (auto& component : object.components) {
        if (auto* match = dynamic_cast<T*>(component.get())) found.push_back(match);
      }
    });
    return found;
  }
  const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

  // Itself and everything below, parents first.
  template <class Visitor>
  void Visit(Visitor&& visitor) const {
    visitor(const_cast<Object&>(*this));
    for (size_t i = 0; i < children.size(); ++i) children[i]->Visit(visitor);
  }

  // --- Life ---
  // Marks it; it dies with all below it before anything more is drawn.
  void Destroy();
  void DestroyChildren();
  bool Destroyed() const { return dying; }
  // A copy of the tree with its components, beside the original unless a parent is given.
  Object& Clone(Object* newParent = nullptr);
  // Survives every scene change.
  void KeepAcrossScenes();

  // Calls what the layout named for the event; false when it named nothing.
  bool Fire(std::string_view event);

  // An object is built asleep when its parent is: no hook runs before Wake, so that a whole layout is
  // complete when its first component is created.
  bool Asleep() const { return asleep; }
  Object& AddSleepingChild(std::string childName);
  void Wake();

  // Its layout, or that of something below it, is to be done again.
  bool layoutDirty = true;
  void MarkLayout();

 private:
  friend class Component;
  friend class World;
  void Attach(std::unique_ptr<Component> component);
  Object& Insert(std::unique_ptr<Object> child);
  std::unique_ptr<Object> TakeFromParent();
  void CopyInto(Object& target) const;
  void WakeTree();
  void RefreshShown();
  void HideForEver();
  void ShowComponent(Component& component);
  void ChildrenChanged();

  World* home;
  Object* parent = nullptr;
  std::vector<std::unique_ptr<Object>> children;
  std::vector<std::unique_ptr<Component>> components;
  bool active = true, shown = false, asleep, dying = false;
  double shownSince = 0, hiddenAt = -1;
};
