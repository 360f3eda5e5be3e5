#include "cards/views/CardScratchInputHandler.h"

#include "account/Customer.h"
#include "engine/core/Binder.h"
#include "engine/core/Tween.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "services/Services.h"

namespace {
Registered<CardScratchInputHandler> registered;
constexpr int width = 325, height = 220;
constexpr uint32_t silver = 0xFFC3CAE4, bright = 0xFFDDE2F4;
constexpr double fadeSeconds = 0.6;

Vec2 Nearest(Vec2 from, Vec2 to, Vec2 place) {
  const Vec2 way = to - from, there = place - from;
  const float length = way.x * way.x + way.y * way.y;
  if (length == 0) return from;
  return from + way * std::clamp((there.x * way.x + there.y * way.y) / length, 0.0f, 1.0f);
}
}  // namespace

void CardScratchInputHandler::Bind(Binder& bind) { bind.Value("erSize", erSize).Value("cmid", cmid); }

void CardScratchInputHandler::OnEnable() {
  cover = Texture::Create(width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) cover->At(x, y) = (x + y) / 14 % 2 ? silver : bright;
  }
  cover->Changed();
  image = object().Get<Image>();
  image->SetTexture(cover);
  image->color.a = 1;
}

void CardScratchInputHandler::OnPointerDown(Pointer& pointer) {
  UpdateTexture(pointer);
  Drawing = true;
}

void CardScratchInputHandler::UpdateTexture(const Pointer& pointer) {
  const Rect rect = object().rect.LocalRect();
  const Vec3 local = object().rect.ToWorld().InversePoint(pointer.position);
  const Vec2 place{std::trunc((local.x - rect.x) * width / rect.width),
                   std::trunc((rect.Bottom() - local.y) * height / rect.height)};
  if (!Drawing) lastPos = place;
  const auto radius = static_cast<float>(erSize);
  const auto bound = [](float value, int most) { return std::clamp(static_cast<int>(value), 0, most); };
  const int right = bound(std::max(place.x, lastPos.x) + radius + 1, width);
  const int bottom = bound(std::max(place.y, lastPos.y) + radius + 1, height);
  for (int y = bound(std::min(place.y, lastPos.y) - radius, height); y < bottom; ++y) {
    for (int x = bound(std::min(place.x, lastPos.x) - radius, width); x < right; ++x) {
      const Vec2 pixel{static_cast<float>(x), static_cast<float>(y)};
      if ((pixel - Nearest(lastPos, place, pixel)).Length() <= radius) cover->At(x, y) = 0;
    }
  }
  cover->Changed();
  lastPos = place;
}

bool CardScratchInputHandler::MostIsGone() const {
  const auto gone = std::count(cover->Pixels(), cover->Pixels() + width * height, 0u);
  return gone * 10 > width * height * 7;
}

void CardScratchInputHandler::OnPointerUp(Pointer&) {
  Drawing = false;
  if (!MostIsGone()) return;
  TweenTo(image, Property::Opacity, 0, fadeSeconds).OnComplete([this] { HideLayer(); });
  if (const Customer* customer = Customer::Instance()) {
    Services::Current().database.Reference(fmt::format("scratch/{}/{}", customer->custId, cmid)).Set(true);
  }
}

void CardScratchInputHandler::HideLayer() { object().SetActive(false); }
