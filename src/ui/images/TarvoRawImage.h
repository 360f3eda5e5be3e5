#pragma once
#include "engine/ui/Image.h"
#include "ui/images/ImageLoader.h"

// A view for pictures from the network. It shares its texture with all views of the same key and lets go of
// it with its end. Until the picture is there a soft light breathes in its place.
class TarvoRawImage : public Image {
 public:
  std::string fileKey;  // of the texture that it shows; empty for pictures shipped with the game
  std::string standIn;  // a sprite to show until there is a texture; the layout's own unless changed

  void SetTexture(TexturePtr texture);                // any picture, in place of the shared one
  void LoadTextureResource(const std::string& path);  // "Sprites/CardBacks/Basic_CardBack"
  void CopyTextureFromImage(const TarvoRawImage& other);
  void RemoveTexture();
  const TexturePtr& ShownTexture() const { return texture; }

  bool Waits() const { return awaited && awaited->Pending(); }  // for its picture

  void Bind(Binder& bind) override;
  void Draw(DrawContext& context) override;

 private:
  friend class ImageManager;
  void Await(const ImageRequestPtr& request);
  void DrawPlaceholder(DrawContext& context) const;

  TexturePtr texture;
  ImageRequestPtr awaited;
  double asked = 0, arrived = -1;  // game time
};
