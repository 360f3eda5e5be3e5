#pragma once
#include <string>
#include <vector>

#include "engine/core/Object.h"

// Makes many copies of a template without holding up a frame.
class StaggeredInstantiateGameObject : public Component {
 public:
  std::string resource;  // the template's path
  int objectsToLoadPerFrame = 1;
  bool isLoading = false;

  void InstantiateObjects(int count, Vec3 position, Object& parent);  // refused while it is loading
  // Of the copies made by the last call.
  template <class T>
  std::vector<T*> GetObjectsCreated() const {
    std::vector<T*> found;
    for (Object* object : created) {
      if (T* component = object ? object->Get<T>() : nullptr) found.push_back(component);
    }
    return found;
  }

  void Bind(Binder& bind) override;
  void OnDisable() override { isLoading = false; }  // the routine has ended with the showing

 private:
  std::vector<Ref<Object>> created;
  Routine Load(int count, Vec3 position, Ref<Object> parent);
};
