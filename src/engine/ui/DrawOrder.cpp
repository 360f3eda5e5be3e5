#include "engine/ui/DrawOrder.h"

#include "engine/core/Clock.h"
#include "engine/data/Log.h"
#include "engine/draw/PixelRect.h"
#include "engine/ui/Control.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Snapshot.h"

namespace {
constexpr float eyeDistance = 2400;  // units in front of a turned object: a light perspective

// Scaled to nothing or seen from its edge.
bool Vanishes(const Matrix& matrix) { return std::abs(matrix.Determinant()) < 1e-6f; }

// The box round two; nothing lies in an empty one.
Rect RoundBoth(const Rect& a, const Rect& b) {
  if (a.Empty() || b.Empty()) return a.Empty() ? b : a;
  const float left = std::min(a.x, b.x), top = std::min(a.y, b.y);
  return {left, top, std::max(a.Right(), b.Right()) - left, std::max(a.Bottom(), b.Bottom()) - top};
}

bool Inside(const DrawOrder::Step& step, const Object& object, Vec2 pixel, Vec2* place = nullptr) {
  const Matrix inverse = step.transform.Inverse();
  const Vec2 down = inverse * pixel, up{down.x, -down.y};
  if (place) *place = up;
  return object.rect.LocalRect().Contains(up);
}

// A finger on something to press or to take hold of is no finger beside a small control next to it.
bool MeansItself(const Object& hit, const Object& control) {
  for (const Object* object = &hit; object && !control.IsInside(*object); object = object->Parent()) {
    if (object->Get<ClickHandler>() || (object->Get<DragHandler>() && !object->Get<ScrollView>()))
      return true;
  }
  return false;
}
}  // namespace

DrawOrder::Space DrawOrder::Space::Within(const RectTransform& rect) const {
  const Rotation& rotation = rect.LocalRotation();
  const Vec3 place = rect.LocalPosition(), scale = rect.LocalScale();
  const Placement own = Placement::Of(place, rotation, scale);
  Space space = *this;
  space.pixels *= std::max(std::abs(scale.x), std::abs(scale.y));
  if (turned) {
    space.inner = inner * own;
  } else if (rotation.x == 0 && rotation.y == 0) {
    space.flat = flat * Matrix{{own.right.x, own.up.x, place.x, own.right.y, own.up.y, place.y, 0, 0, 1}};
  } else {
    space.flat = flat * Matrix{{1, 0, place.x, 0, 1, place.y, 0, 0, 1}};
    space.inner = Placement::Of({}, rotation, scale);
    space.turned = true;
  }
  return space;
}

Matrix DrawOrder::Space::ToScreen() const {
  // The last step turns y down.
  if (!turned) {
    Matrix matrix = flat;
    matrix.m[1] = -matrix.m[1];
    matrix.m[4] = -matrix.m[4];
    return matrix;
  }
  const auto& [right, up, forward, place] = inner;
  const float depth = 1 + place.z / eyeDistance;
  Matrix matrix = flat * Matrix{{right.x, -up.x, place.x, right.y, -up.y, place.y, right.z / eyeDistance,
                                 -up.z / eyeDistance, depth}};
  if (matrix.m[8] != 0) {
    for (float& number : matrix.m) number /= depth;
  }
  return matrix;
}

void DrawOrder::Read(Object& object, const Matrix& toScreen, float pixels, const Rect& visible) {
  screen = visible;
  drawn = {};
  sheetCount = 0;
  scene = 0;
  OpenSheet(0, 0);
  Walk(object, {.flat = toScreen, .pixels = pixels}, {.visible = visible});
  const PixelRect whole = PixelRect::Touched(drawn);
  drawn = {static_cast<float>(whole.left), static_cast<float>(whole.top),
           static_cast<float>(whole.right - whole.left), static_cast<float>(whole.bottom - whole.top)};
  sorted.resize(sheetCount);
  for (size_t i = 0; i < sheetCount; ++i) sorted[i] = static_cast<int>(i);
  std::stable_sort(sorted.begin(), sorted.end(), [this](int a, int b) {
    return std::tie(sheets[a].scene, sheets[a].layer, sheets[a].order) <
           std::tie(sheets[b].scene, sheets[b].layer, sheets[b].order);
  });
}

void DrawOrder::ReadInside(Object& object, const Matrix& toPicture, float pixels) {
  constexpr float farthest = 4096;
  inside = &object;
  Read(object, toPicture, pixels, {-farthest, -farthest, 2 * farthest, 2 * farthest});
}

int DrawOrder::OpenSheet(int layer, int order) {
  if (sheetCount == sheets.size()) sheets.emplace_back();
  Sheet& sheet = sheets[sheetCount];
  sheet.scene = scene;
  sheet.layer = layer;
  sheet.order = order;
  sheet.steps.clear();
  return static_cast<int>(sheetCount++);
}

void DrawOrder::Walk(Object& object, const Space& space, Around around) {
  MaskArea* mask = nullptr;
  Snapshot* snapshot = nullptr;
  bool draws = false;
  const bool insideSnapshot = &object == inside;
  for (auto& component : object.Components()) {
    draws |= (component->marks & (DrawsMark | SurroundsMark)) == DrawsMark;
    if (!(component->marks & SurroundsMark)) continue;
    if (insideSnapshot && !dynamic_cast<MaskArea*>(component.get())) continue;
    if (auto* canvas = dynamic_cast<Canvas*>(component.get())) {
      if (!canvas->Enabled()) return;
      if (!canvas->sorts) continue;
      around.sheet = OpenSheet(canvas->layer, canvas->order);
      around.visible = screen;  // masks around it are for its neighbours
    } else if (!component->Enabled()) {
      continue;
    } else if (auto* group = dynamic_cast<CanvasGroup*>(component.get())) {
      around.opacity *= group->opacity;
      around.touchable &= group->blocksTouches;
    } else if (auto* kept = dynamic_cast<Snapshot*>(component.get())) {
      const bool inOther = inside && around.opacity == 1 && !kept->ChangesPicture();
      if (!inOther) snapshot = kept;
    } else {
      mask = static_cast<MaskArea*>(component.get());
    }
  }

  if (!draws && !mask && object.ChildCount() == 0) return;
  const Matrix toScreen = space.ToScreen();
  if (Vanishes(space.flat) || (!space.turned && Vanishes(toScreen))) return;
  Step step{.kind = Step::Kind::Draw,
            .touchable = around.touchable,
            .transform = toScreen,
            .pixels = space.pixels,
            .opacity = around.opacity};
  if (snapshot) {
    snapshot->Read(space.pixels);
    const bool partByPart = snapshot->Restless() && around.opacity == 1 && !snapshot->ChangesPicture();
    if (partByPart) snapshot = nullptr;
  }
  if (snapshot) {
    step.kind = Step::Kind::DrawSnapshot;
    if (!Vanishes(toScreen)) AddGraphic(*snapshot, step, around);
    return;
  }
  if (draws && !Vanishes(toScreen)) AddGraphics(object, step, around, mask);
  if (mask) {
    const Rect local = mask->Area();
    const Rect bounds = toScreen.Bounds({local.x, -local.Bottom(), local.width, local.height});
    if (!mask->inverted) around.visible = around.visible.Intersection(bounds);
    if (around.visible.Empty()) return;
    step.kind = Step::Kind::BeginMask;
    step.mask = mask;
    step.clips = toScreen.IsUpright() && !mask->inverted && (mask->rectangle || !draws);
    sheets[around.sheet].steps.push_back(step);
  }
  const bool isWorld = !object.Parent();
  for (auto& child : object.Children()) {
    if (!child->ActiveSelf() || child->Destroyed()) continue;
    if (isWorld) {  // each of its children is a scene, which covers those before it
      scene++;
      around.sheet = OpenSheet(0, 0);
    }
    Walk(*child, space.Within(child->rect), around);
  }
  if (mask) {
    step.kind = Step::Kind::EndMask;
    sheets[around.sheet].steps.push_back(step);
  }
}

void DrawOrder::AddGraphics(Object& object, const Step& step, const Around& around, const MaskArea* mask) {
  if (mask && !mask->showGraphic) return;
  for (auto& component : object.Components()) {
    if (!(component->marks & DrawsMark) || !component->Enabled()) continue;
    if (!(component->marks & SurroundsMark)) AddGraphic(static_cast<Graphic&>(*component), step, around);
  }
}

void DrawOrder::AddGraphic(Graphic& graphic, Step step, const Around& around) {
  const Rect area = step.transform.Bounds(graphic.DrawnArea());
  if (!area.Overlaps(around.visible)) return;
  drawn = RoundBoth(drawn, area.Intersection(around.visible));
  step.graphic = &graphic;
  sheets[around.sheet].steps.push_back(step);
}

bool DrawOrder::RecordSome(DisplayList& list, bool still, double seconds) const {
  const double end = Clock::RealSeconds() + seconds;
  bool late = false;
  std::vector<std::optional<FadingEdges>> around;
  // Through the edges of the innermost list first.
  const std::function<void(const Step&, DrawContext&, size_t)> draw =
      [&](const Step& step, DrawContext& context, size_t depth) {
        while (depth > 0 && !around[depth - 1]) --depth;
        if (depth == 0) return step.graphic->Draw(context);
        around[depth - 1]->Draw(list, step.transform.Bounds(step.graphic->DrawnArea()),
                                [&] { draw(step, context, depth - 1); });
      };
  Visit([&](const Step& step) {
    DrawContext context{list, step.transform, step.pixels, step.opacity, still};
    if (step.kind == Step::Kind::Draw || step.kind == Step::Kind::DrawSnapshot) {
      late = late || Clock::RealSeconds() > end;
      if (step.opacity > 0 && !late)
        Guarded(step.graphic->object().name, [&] { draw(step, context, around.size()); });
      return;
    }
    if (step.kind == Step::Kind::EndMask) {
      around.pop_back();
      step.clips ? list.PopClip() : list.PopMask();
      return;
    }
    const Object& object = step.mask->object();
    const Rect local = step.mask->Area();
    Mask shape{.transform = step.transform, .rect = {local.x, -local.Bottom(), local.width, local.height}};
    const auto* graphic = step.mask->rectangle ? nullptr : object.Get<Graphic>();
    if (graphic) shape = graphic->MaskShape(context);
    shape.inverted = step.mask->inverted;
    step.clips ? list.PushClip(step.transform.Bounds(shape.rect)) : list.PushMask(shape);
    FadeLengths fade = step.mask->fade;
    for (float* length : {&fade.left, &fade.top, &fade.right, &fade.bottom}) *length *= step.pixels;
    around.emplace_back();
    if (step.clips && !fade.None()) around.back().emplace(step.transform.Bounds(shape.rect), fade);
  });
  return !late;
}

Object* DrawOrder::ObjectAt(Vec2 pixel) const {
  Object* hit = TopmostAt(pixel);
  Object* missed = JustMissed(pixel, hit);
  return missed ? missed : hit;
}

Object* DrawOrder::JustMissed(Vec2 pixel, const Object* hit) const {
  Object* nearest = nullptr;
  float least = fingerSize;
  Visit([&](const Step& step) {
    if (step.kind != Step::Kind::Draw || !step.touchable || !step.graphic->takesTouches) return;
    Object& object = step.graphic->object();
    const Rect rect = object.rect.LocalRect();
    if (rect.width >= fingerSize && rect.height >= fingerSize) return;
    const Vec2 down = step.transform.Inverse() * pixel, away = Vec2{down.x, -down.y} - rect.Center();
    const Vec2 reach{std::max(rect.width, fingerSize) / 2, std::max(rect.height, fingerSize) / 2};
    if (std::abs(away.x) > reach.x || std::abs(away.y) > reach.y || !object.Get<Control>()) return;
    if (hit && MeansItself(*hit, object)) return;
    // What a popup covers or a list cuts off isn't there for the finger.
    const Vec2 within{std::clamp(away.x, -rect.width / 4, rect.width / 4),
                      std::clamp(away.y, -rect.height / 4, rect.height / 4)};
    const Vec2 place = rect.Center() + within;
    const Object* there = TopmostAt(step.transform * Vec2{place.x, -place.y});
    if (const float distance = (away - within).Length();
        distance < least && there && there->IsInside(object)) {
      nearest = &object;
      least = distance;
    }
  });
  return nearest;
}

Object* DrawOrder::TopmostAt(Vec2 pixel) const {
  Object* topmost = nullptr;
  int outside = 0;  // masks around the step that don't show the pixel
  std::vector<bool> masks;
  Visit([&](const Step& step) {
    if (step.kind == Step::Kind::BeginMask) {
      masks.push_back(Inside(step, step.mask->object(), pixel) != step.mask->inverted);
      outside += !masks.back();
    } else if (step.kind == Step::Kind::EndMask) {
      outside -= !masks.back();
      masks.pop_back();
    } else if (outside || !step.touchable) {
      return;
    } else if (step.kind == Step::Kind::DrawSnapshot) {
      Object* hit = static_cast<Snapshot*>(step.graphic)->ObjectAt(step.transform.Inverse() * pixel);
      if (hit) topmost = hit;
    } else if (step.graphic->takesTouches) {
      Vec2 place;
      Object& object = step.graphic->object();
      if (Inside(step, object, pixel, &place) && step.graphic->Hit(place)) topmost = &object;
    }
  });
  return topmost;
}
