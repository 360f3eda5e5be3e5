#include "engine/core/Object.h"

#include <algorithm>

#include "engine/core/Binder.h"
#include "engine/core/TypeName.h"
#include "engine/core/World.h"

namespace {
// Hooks may add, move and destroy children; nothing is freed before the end of the frame, so plain pointers
// do.
std::vector<Object*> Snapshot(const std::vector<std::unique_ptr<Object>>& children) {
  std::vector<Object*> list;
  list.reserve(children.size());
  for (auto& child : children) list.push_back(child.get());
  return list;
}
}  // namespace

Object::Object(World& world, std::string name, bool asleep)
    : name(std::move(name)), home(&world), asleep(asleep) {}

Object::~Object() = default;

// --- Tree ---

Object& Object::AddChild(std::string childName) {
  Object& child = Insert(std::make_unique<Object>(*home, std::move(childName), asleep));
  child.RefreshShown();
  return child;
}

Object& Object::AddSleepingChild(std::string childName) {
  return Insert(std::make_unique<Object>(*home, std::move(childName), true));
}

Object& Object::Insert(std::unique_ptr<Object> child) {
  Object& added = *child;
  added.parent = this;
  children.push_back(std::move(child));
  ChildrenChanged();
  return added;
}

std::unique_ptr<Object> Object::TakeFromParent() {
  const auto place = parent->children.begin() + static_cast<std::ptrdiff_t>(SiblingIndex());
  std::unique_ptr<Object> self = std::move(*place);
  parent->children.erase(place);
  return self;
}

Object* Object::Child(std::string_view path) const {
  const size_t slash = path.find('/');
  for (auto& child : children) {
    if (child->dying || child->name != path.substr(0, slash)) continue;
    return slash == std::string_view::npos ? child.get() : child->Child(path.substr(slash + 1));
  }
  return nullptr;
}

Object* Object::Find(std::string_view descendant) const {
  std::vector<const Object*> level{this};
  while (!level.empty()) {
    std::vector<const Object*> next;
    for (const Object* object : level) {
      for (auto& child : object->children) {
        if (child->dying) continue;
        if (child->name == descendant) return child.get();
        next.push_back(child.get());
      }
    }
    level = std::move(next);
  }
  return nullptr;
}

bool Object::IsInside(const Object& ancestor) const {
  for (const Object* object = this; object; object = object->parent) {
    if (object == &ancestor) return true;
  }
  return false;
}

void Object::SetParent(Object& newParent, bool keepPlace) {
  if (parent == &newParent || newParent.IsInside(*this)) return;
  const Placement before = rect.ToWorld();
  const Rotation turned = rect.WorldRotation();
  const Vec2 size = rect.Size();

  std::unique_ptr<Object> moved = TakeFromParent();
  parent->ChildrenChanged();
  newParent.Insert(std::move(moved));

  if (keepPlace) {
    const Placement outer = newParent.rect.ToWorld();
    const auto part = [](Vec3 own, Vec3 around) {
      return around.Length() > 0 ? own.Length() / around.Length() : 1;
    };
    rect.SetRotation(newParent.rect.WorldRotation().Inverse() * turned);
    rect.SetScale(
        {part(before.right, outer.right), part(before.up, outer.up), part(before.forward, outer.forward)});
    rect.SetSize(size);
    rect.SetPosition(before.place);
  }
  RefreshShown();
  for (size_t i = 0; i < components.size(); ++i) components[i]->Run(&Component::OnParentChanged);
}

size_t Object::SiblingIndex() const {
  if (!parent) return 0;
  auto& siblings = parent->children;
  return std::find_if(siblings.begin(), siblings.end(), [&](auto& child) { return child.get() == this; }) -
         siblings.begin();
}

void Object::SetSiblingIndex(size_t index) {
  if (!parent) return;
  auto& siblings = parent->children;
  const size_t from = SiblingIndex(), to = std::min(index, siblings.size() - 1);
  if (from == to) return;
  const auto first = siblings.begin();
  if (from < to) {
    std::rotate(first + from, first + from + 1, first + to + 1);
  } else {
    std::rotate(first + to, first + from, first + from + 1);
  }
  parent->ChildrenChanged();
}

void Object::ChildrenChanged() {
  MarkLayout();
  if (asleep) return;
  for (size_t i = 0; i < components.size(); ++i) components[i]->Run(&Component::OnChildrenChanged);
}

void Object::MarkLayout() {
  for (Object* object = this; object && !(object->layoutDirty && object != this); object = object->parent) {
    object->layoutDirty = true;
  }
}

// --- Showing ---

void Object::SetActive(bool value) {
  if (active == value) return;
  active = value;
  if (parent) parent->MarkLayout();
  RefreshShown();
}

void Object::RefreshShown() {
  const bool now = active && !asleep && (!parent || parent->shown);
  if (now == shown) return;
  shown = now;
  const double time = home->clock.time;
  if (!now) hiddenAt = time;
  if (now && hiddenAt != time) shownSince = time;
  // A hook may turn it the other way round; what follows is then that call's business.
  for (size_t i = 0; i < components.size() && shown == now; ++i) {
    ShowComponent(*components[i]);
    if (!now && components[i]->hasRoutines) home->routines.StopAll(components[i].get());
  }
  for (Object* child : Snapshot(children)) {
    if (shown != now) break;
    if (child->parent == this) child->RefreshShown();
  }
}

void Object::CountAsNew() {
  Visit([](Object& object) { object.shownSince = object.home->clock.time; });
}

void Object::ShowComponent(Component& component) {
  const bool now = component.awake && component.enabled && shown;
  if (now == component.shown) return;
  component.shown = now;
  if (now) {
    home->Register(component);
    component.Run(&Component::OnEnable);
  } else {
    home->Unregister(component);
    component.Run(&Component::OnDisable);
  }
}

// --- Components and their birth ---

void Object::Attach(std::unique_ptr<Component> component) {
  Component& added = *component;
  added.owner = this;
  components.push_back(std::move(component));
  if (asleep) return;
  added.awake = true;
  added.Run(&Component::Awake);
  ShowComponent(added);
}

void Object::Wake() {
  WakeTree();
  RefreshShown();
}

void Object::WakeTree() {
  if (!asleep) return;
  asleep = false;
  for (size_t i = 0; i < components.size(); ++i) {
    components[i]->awake = true;
    components[i]->Run(&Component::Awake);
  }
  for (Object* child : Snapshot(children)) child->WakeTree();
}

Object& Object::Clone(Object* newParent) {
  Object& copy = (newParent ? *newParent : *parent).AddSleepingChild(name);
  CopyInto(copy);
  copy.Visit([](Object& object) {
    for (auto& component : object.components) {
      Binder binder(*component);
      component->BindBase(binder);
      component->Bind(binder);
    }
  });
  copy.Wake();
  return copy;
}

void Object::CopyInto(Object& target) const {
  target.tag = tag;
  target.active = active;
  target.actions = actions;
  target.rect.CopyFrom(rect);
  for (auto& component : components) {
    if (!component->copy) {
      throw std::logic_error("'" + name +
                             "' has a component that can't be cloned: " + TypeNameOf(*component));
    }
    auto made = component->copy(*component);
    made->copy = component->copy;
    target.Attach(std::move(made));
  }
  for (auto& child : children) {
    if (!child->dying) child->CopyInto(target.AddSleepingChild(child->name));
  }
}

bool Object::Fire(std::string_view event) {
  for (auto& action : actions) {
    if (action.event != event || !action.call) continue;
    const auto call = action.call;  // the action may change the list
    call(*this);
    return true;
  }
  return false;
}

// --- Death ---

void Object::Destroy() {
  if (dying) return;
  dying = true;
  if (parent) parent->MarkLayout();
  home->dying.push_back(this);
}

void Object::DestroyChildren() {
  for (Object* child : Snapshot(children)) child->Destroy();
}

void Object::HideForEver() {
  active = false;
  RefreshShown();
  Visit([](Object& object) {
    for (size_t i = 0; i < object.components.size(); ++i) {
      Component& component = *object.components[i];
      if (!component.awake) continue;
      component.awake = false;
      component.Run(&Component::OnDestroy);
    }
  });
}

void Object::KeepAcrossScenes() { SetParent(home->scenes.Persistent()); }
