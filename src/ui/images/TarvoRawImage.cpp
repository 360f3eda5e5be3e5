#include "ui/images/TarvoRawImage.h"

#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SceneChange.h"
#include "ui/images/ImageManager.h"

namespace {
Registered<TarvoRawImage> registered;
constexpr double patience = 0.2;  // what comes sooner needs no placeholder
constexpr double fadeIn = 0.18;
}  // namespace

void TarvoRawImage::Bind(Binder& bind) {
  Image::Bind(bind);
  standIn = SpriteName();
}

void TarvoRawImage::SetTexture(TexturePtr picture) {
  ImageManager::GiveUp(*this);
  const bool wasEmpty = Waits() && NaturalSize() == Vec2{};  // a stand-in gives way at once
  arrived = wasEmpty && picture && world().clock.time - asked > patience ? world().clock.time : -1;
  awaited = nullptr;
  fileKey.clear();
  texture = std::move(picture);
  SetSprite("");
  Image::SetTexture(texture);
}

void TarvoRawImage::LoadTextureResource(const std::string& path) {
  SetTexture(nullptr);
  constexpr std::string_view folder = "Sprites/";
  SetSprite(path.starts_with(folder) ? path.substr(folder.size()) : path);
}

void TarvoRawImage::CopyTextureFromImage(const TarvoRawImage& other) {
  const std::string key = other.fileKey, sprite = other.SpriteName();
  SetTexture(other.texture);
  SetSprite(sprite);
  fileKey = key;
}

void TarvoRawImage::RemoveTexture() { SetTexture(nullptr); }

void TarvoRawImage::Await(const ImageRequestPtr& request) {
  awaited = request;
  asked = world().clock.time;
}

void TarvoRawImage::Draw(DrawContext& context) {
  if (NaturalSize() == Vec2{}) {
    if (Waits()) DrawPlaceholder(context);
    return;
  }
  const float before = context.opacity;
  if (arrived >= 0 && !context.still) {
    context.opacity *= std::clamp(static_cast<float>((world().clock.time - arrived) / fadeIn), 0.0f, 1.0f);
  }
  Image::Draw(context);
  context.opacity = before;
}

void TarvoRawImage::DrawPlaceholder(DrawContext& context) const {
  world().Get<SceneChange>().StillWaiting();
  const double waited = world().clock.time - asked - patience;
  if (waited <= 0) return;
  const auto breath = static_cast<float>(0.14 - 0.07 * std::cos(waited * 3));
  const float light = breath * std::min(1.0f, static_cast<float>(waited * 4));
  context.list.AddShape(context.MakePaint(),
                        {.rect = DrawRect(), .fill = ::Fill::Radial(Color::White(light), Color::White(0))});
}
