#include "engine/ui/Button.h"

void Button::Click() {
  if (!ActiveAndEnabled()) return;
  if (!Interactable()) return refused();
  clicked();
  object().Fire("click");
}
