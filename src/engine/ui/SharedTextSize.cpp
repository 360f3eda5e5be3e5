/*
 * Finds the size shared by captions through a component on the parent of their buttons, added when
 * first asked for.
 */
#include "engine/ui/SharedTextSize.h"

#include "engine/ui/Control.h"
#include "engine/ui/Text.h"

SharedTextSize* SharedTextSize::For(const Text& text) {
  const auto* control = text.object().GetInParent<Control>();
  Object* row = control ? control->object().Parent() : nullptr;
  return row ? &row->GetOrAdd<SharedTextSize>() : nullptr;
}

float SharedTextSize::Smallest() const {
  float smallest = std::numeric_limits<float>::max();
  // Hidden texts don't count; with none shown, the largest float remains.
  for (const auto& text : texts) {
    if (text && text->object().ActiveInHierarchy()) smallest = std::min(smallest, text->SizeThatFits());
  }
  return smallest;
}
