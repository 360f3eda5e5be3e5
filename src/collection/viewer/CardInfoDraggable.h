#pragma once
#include "ui/widgets/DraggableItem.h"

class Text;
class Toggle;

// A row of the viewer's settings: an info panel that can be moved, and switched on and off.
class CardInfoDraggable : public DraggableItem {
 public:
  Event<int, bool> OnTapped;  // the panel, and whether it is shown now

  void Initialise(int panel, bool shown);
  void Bind(Binder& bind) override;

 private:
  Ref<Text> headerText, subheaderText;
  Ref<Toggle> toggle;
  void Toggled();
};
