#pragma once
#include "app/LoadingBar.h"
#include "engine/core/Object.h"

class Text;

// A loading bar that can be seen: "fill" grows from the left, "label" says what is being done.
class LoadingBarView : public LoadingBar {
 public:
  void Bind(Binder& bind) override;

 private:
  Ref<Object> fillPart;
  Ref<class Text> label;  // LoadingBar has a function of that name
  void ShowFill(float fill) override;
  void ShowText(const std::string& text) override;
};
