#pragma once
#include "engine/core/Event.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"

// Makes the links of the text beside it clickable.
class TextLinks : public Component, public ClickHandler {
 public:
  Event<const std::string&> clicked;  // what the link holds; in layouts: linkClick
  const std::string& Last() const { return last; }

  void Awake() override { object().Get<Text>()->takesTouches = true; }
  void OnPointerClick(Pointer& pointer) override;

 private:
  std::string last;
};
