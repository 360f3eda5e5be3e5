#include "engine/ui/Button.h"

void Button::Click() {
  if (!Interactable() || !ActiveAndEnabled()) return;
  clicked();
  object().Fire("click");
}
