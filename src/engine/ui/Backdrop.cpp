#include "engine/ui/Backdrop.h"

void Backdrop::Bind(Binder& bind) {
  Graphic::Bind(bind);
  bind.Value("blurRadius", blur);
}

void Backdrop::Draw(DrawContext& context) {
  const float radius = blur * context.pixels;
  if (radius < 0.5f) {
    Quad quad{.rect = DrawRect()};
    quad.SetColor(color);
    context.list.AddQuad(context.MakePaint(), quad);
    return;
  }
  // Fades as a whole: a blur that grew would have to be made anew for each frame.
  context.list.AddBackdrop(context.transform.Bounds(DrawRect()), radius, color);
  context.list.commands.back().opacity = context.opacity;
}
