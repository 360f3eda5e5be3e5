#include "engine/ui/Snapshot.h"

#include "engine/core/World.h"
#include "engine/draw/Hash.h"
#include "engine/draw/OffscreenPicture.h"
#include "engine/draw/PictureCache.h"
#include "engine/ui/CoarsePictures.h"
#include "engine/ui/SceneChange.h"

namespace {
// A screen full of new cards would take several frames' time at once: those that are too much for one frame
// come with the next ones, and show until then what they showed before. Those that have nothing to show go
// first.
struct Pictures : PictureCache {
  Pictures() {
    World::Current().lowMemory.Add([this] { Drop(); });
    World::Current().frameSystems.Add([this] {
      // On a screen that isn't seen yet no frame can come too late.
      pixelsLeft = World::Current().Get<SceneChange>().Covers() ? 4 * pixelsAFrame : pixelsAFrame;
      if (std::exchange(asked, false)) newOnesWait = std::exchange(newOneLeftOut, false);
    });
  }
  TexturePtr FindInTime(const DisplayList& list, const Rect& area, bool isNew) {
    return Find(list, area, [&] {
      asked = true;
      if (pixelsLeft <= 0 || (newOnesWait && !isNew)) {
        newOneLeftOut |= isNew;
        return false;
      }
      pixelsLeft -= area.width * area.height;
      return true;
    });
  }

 private:
  static constexpr float pixelsAFrame = 100'000;
  float pixelsLeft = pixelsAFrame;
  bool asked = false, newOneLeftOut = false;  // since the last frame that was drawn
  bool newOnesWait = false;
};
constexpr double fadeIn = 0.15;

// The same while its pictures only get sharper.
uint64_t HashOfPictures(const DisplayList& list) {
  Hash hash;
  for (const auto& command : list.commands) hash.Add(reinterpret_cast<uintptr_t>(command.texture.get()));
  return hash.Value();
}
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
  // While it grows or shrinks it isn't made anew in each frame, nor for the moment in which it is pressed
  // and springs back a little too far.
  constexpr int moment = 20;
  rests = std::abs(pixels - scaleBefore) < 0.001f * pixels ? rests + 1 : 0;
  // What shoots up out of nothing is too fast for the eye to see how sharp it is.
  const float mostEnlarged = pixels > 1.05f * scaleBefore ? 3 : 1.5f;
  scaleBefore = pixels;
  const bool isNearlyRight = pixels < 1.03f * scale && pixels > 0.85f * scale;
  if (rests > (isNearlyRight ? moment : 0) || pixels > scale * mostEnlarged) scale = pixels;
  corner = DrawRect().Position();
  order.ReadInside(object(), {{scale, 0, -corner.x * scale, 0, -scale, -corner.y * scale, 0, 0, 1}}, scale);
  const Rect& area = order.Drawn();
  drawn = {corner.x + area.x / scale, corner.y + area.y / scale, area.width / scale, area.height / scale};
  if (Restless()) LookForRest();
}

void Snapshot::LookForRest() {
  constexpr int pause = 10;  // frames between two looks that must be the same
  if (++unrest < atRest + pause || order.Drawn().Empty()) return;
  list.Clear();
  order.Record(list, true);
  const uint64_t look = OffscreenPicture(list, order.Drawn()).Hash();
  unrest = look == lastLook ? 0 : atRest + 1;
  lastLook = look;
}

// The one around it became restless a moment ago.
bool Snapshot::WasSeenInAnother() const {
  const Object* parent = object().Parent();
  const auto* around = parent ? parent->GetInParent<Snapshot>() : nullptr;
  return around && around->Restless();
}

void Snapshot::OnDisable() {
  picture = nullptr;
  unrest = 0;
}

Object* Snapshot::ObjectAt(Vec2 place) const { return order.TopmostAt((place - corner) * scale); }

void Snapshot::Draw(DrawContext& context) {
  const Rect& area = order.Drawn();
  if (area.Empty()) return;
  list.Clear();
  order.Record(list, true);
  auto& pictures = world().Get<Pictures>();
  auto& change = world().Get<SceneChange>();
  const bool atOnce = context.still || (!picture && WasSeenInAnother());
  // Drawn once when all its parts are sharp, not for each of them that comes.
  const bool coarse = world().Get<CoarsePictures>().In(list), resized = scale != picturedScale;
  const uint64_t parts = HashOfPictures(list);
  const bool unseen = context.opacity < 0.01f;
  const bool waitsForParts =
      !context.still && coarse && (picture ? resized || (isCoarse && parts == picturedParts) : unseen);
  TexturePtr now = waitsForParts ? picture
                   : atOnce      ? pictures.Find(list, area)
                                 : pictures.FindInTime(list, area, !picture);
  if (waitsForParts) {
    change.StillWaiting();
  } else if (now) {
    if (!picture) arrived = waits ? std::optional(world().clock.time) : std::nullopt;
    waits = false;
    constexpr int newPicture = 4;
    if (now == picture) {
      unrest = std::max(0, unrest - 1);
    } else if (!isCoarse && !resized) {
      unrest += newPicture;
    }
    picture = std::move(now);
    picturedScale = scale;
    picturedParts = parts;
    isCoarse = coarse;
    pictured = {corner.x + area.x / scale, corner.y + area.y / scale, area.width / scale,
                area.height / scale};
  } else {
    change.StillWaiting();
  }
  if (!picture) {
    waits = !change.Covers();
    return;
  }
  const float opacity = context.opacity;
  if (arrived && !context.still)
    context.opacity *= std::min(1.0f, static_cast<float>((world().clock.time - *arrived) / fadeIn));
  Paint paint = MakePaint(context, picture);
  context.opacity = opacity;
  paint.transform =
      paint.transform * Matrix::Move(pictured.Position()) * Matrix::Scale({1 / scale, 1 / scale});
  paint.snap = true;
  Quad quad{.rect = {0, 0, pictured.width * scale, pictured.height * scale}};
  quad.SetColor(color);
  context.list.AddQuad(paint, quad);
}
