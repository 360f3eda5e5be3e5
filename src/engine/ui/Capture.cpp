#include "engine/ui/Capture.h"

#include "engine/draw/Rasterizer.h"
#include "engine/ui/DrawOrder.h"
#include "engine/ui/Layout.h"

TexturePtr Capture::ToPicture(Object& object, float scale) {
  Layout::RebuildNow(object);
  const Rect local = object.rect.LocalRect();
  const Rect area{0, 0, std::ceil(local.width * scale), std::ceil(local.height * scale)};
  if (area.Empty()) return Texture::Create(1, 1);
  DrawOrder order;
  order.Read(object, {{scale, 0, -local.x * scale, 0, -scale, local.Bottom() * scale, 0, 0, 1}}, scale, area);
  DisplayList list;
  order.Record(list, true);
  return Rasterizer::Render(list, area);
}
