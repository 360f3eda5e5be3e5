/*
 * Splits an area into an inner rectangle and up to four strips along its sides, and draws content
 * so that it fades out across them. The constructor fixes this geometry once. Draw then runs its
 * callback for each strip that the bounds reach and again for the inner part, so the callback must
 * add the same things each time.
 */
#include "engine/ui/FadingEdges.h"

namespace {
// From nothing to all, between the middles of its two pixels.
TexturePtr Ramp(int width, int height) {
  TexturePtr ramp = Texture::Create(width, height);
  ramp->At(width - 1, height - 1) = 0xFFFFFFFF;
  ramp->Changed();
  return ramp;
}
}  // namespace

FadingEdges::FadingEdges(const Rect& area, const FadeLengths& pixels) {
  static const TexturePtr across = Ramp(2, 1), down = Ramp(1, 2);
  // Whole pixels, so that the strips join without a seam.
  const float left = std::round(area.x + pixels.left), right = std::round(area.Right() - pixels.right);
  const float top = std::round(area.y + pixels.top), bottom = std::round(area.Bottom() - pixels.bottom);
  inner = {left, top, right - left, bottom - top};
  const auto add = [&](const Rect& strip, const TexturePtr& texture, const Rect& uv) {
    if (!strip.Empty()) strips.push_back({.rect = strip, .texture = texture, .uv = uv});
  };
  // The middles of two pixels lie at 0.25 and 0.75; a negative extent runs the ramp backwards for
  // the far side. Top and bottom take the full width, so corners fade only vertically.
  add({area.x, area.y, area.width, top - area.y}, down, {0, 0.25f, 1, 0.5f});
  add({area.x, bottom, area.width, area.Bottom() - bottom}, down, {0, 0.75f, 1, -0.5f});
  add({area.x, top, left - area.x, inner.height}, across, {0.25f, 0, 0.5f, 1});
  add({right, top, area.Right() - right, inner.height}, across, {0.75f, 0, -0.5f, 1});
}

void FadingEdges::Draw(DisplayList& list, const Rect& bounds, const std::function<void()>& draw) const {
  bool whole = true;
  for (const Mask& strip : strips) {
    if (!strip.rect.Overlaps(bounds)) continue;
    whole = false;
    list.PushClip(strip.rect);
    list.PushMask(strip);
    draw();
    list.PopMask();
    list.PopClip();
  }
  if (whole) return draw();
  if (!inner.Overlaps(bounds)) return;
  list.PushClip(inner);
  draw();
  list.PopClip();
}
