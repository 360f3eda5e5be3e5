#pragma once
#include "engine/core/Object.h"

class GenericNavBarController;

// Shows one of a screen's three views, and has its help speak of that one.
class SceneViewsController : public Component {
 public:
  Ref<Object> viewOne, viewTwo, viewThree;

  void ShowView(int index);  // others than 0 to 2 change nothing
  void Bind(Binder& bind) override;

 private:
  Ref<GenericNavBarController> navBar;
};
