#include "engine/ui/Backdrop.h"

void Backdrop::Bind(Binder& bind) {
  Graphic::Bind(bind);
  bind.Value("blurRadius", blur);
}

void Backdrop::Draw(DrawContext& context) {
  const float radius = blur * context.pixels * context.opacity;
  if (radius < 0.5f) {
    Quad quad{.rect = DrawRect()};
    quad.SetColor(color);
    context.list.AddQuad(context.MakePaint(), quad);
    return;
  }
  context.list.AddBackdrop(context.transform.Bounds(DrawRect()), radius,
                           color.WithAlpha(color.a * context.opacity));
}
