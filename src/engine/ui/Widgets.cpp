#include "engine/ui/Widgets.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"

// Each of these is an element for layouts, or a word in their components="...".
void AddWidgets() {
  ComponentTypes::Add<Canvas>();
  ComponentTypes::Add<CanvasGroup>();
  ComponentTypes::Add<MaskArea>("Mask");
}
