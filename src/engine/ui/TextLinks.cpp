#include "engine/ui/TextLinks.h"

void TextLinks::OnPointerClick(Pointer& pointer) {
  const Text* text = object().Get<Text>();
  if (!text) return;
  const Vec3 place = object().rect.ToWorld().InversePoint(pointer.position);
  const std::string* link = text->LinkAt(place.Flat());
  if (!link) return;
  last = *link;
  clicked(last);
  object().Fire("linkClick");
}
