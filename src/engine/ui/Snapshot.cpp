#include "engine/ui/Snapshot.h"

#include "engine/core/World.h"
#include "engine/draw/PictureCache.h"

namespace {
struct Pictures : PictureCache {
  Pictures() {
    World::Current().lowMemory.Add([this] { Drop(); });
  }
};
}  // namespace

Snapshot::Snapshot() {
  marks |= SurroundsMark;
  takesTouches = false;
}

void Snapshot::Bind(Binder& bind) {
  bool on = Enabled();
  bind.Value("snapshot", on);
  SetEnabled(on);
}

void Snapshot::Read(float pixels) {
  // While it grows or shrinks it isn't made anew in each frame.
  const bool settled = std::abs(pixels - scaleBefore) < 0.001f * pixels;
  scaleBefore = pixels;
  if (settled || pixels > scale * 1.5f) scale = pixels;
  corner = DrawRect().Position();
  order.ReadInside(object(), {{scale, 0, -corner.x * scale, 0, -scale, -corner.y * scale, 0, 0, 1}}, scale);
  const Rect& area = order.Drawn();
  drawn = {corner.x + area.x / scale, corner.y + area.y / scale, area.width / scale, area.height / scale};
}

Object* Snapshot::ObjectAt(Vec2 place) const { return order.ObjectAt((place - corner) * scale); }

void Snapshot::Draw(DrawContext& context) {
  const Rect& area = order.Drawn();
  if (area.Empty()) return;
  list.Clear();
  order.Record(list, true);
  Paint paint = MakePaint(context, world().Get<Pictures>().Find(list, area));
  paint.transform = paint.transform * Matrix::Move(corner) * Matrix::Scale({1 / scale, 1 / scale});
  paint.snap = true;
  Quad quad{.rect = area};
  quad.SetColor(color);
  context.list.AddQuad(paint, quad);
}
