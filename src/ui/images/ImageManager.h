#pragma once
#include "engine/core/Singleton.h"
#include "ui/images/ImageLoader.h"
#include "ui/images/SharedTextures.h"

// Pictures by file key, from the disk or the content delivery network. An address that starts with "http" is
// fetched as it is; the keys "", "_r" and "_q" stand for no picture.
//
//   ImageManager::LoadImageForKey(card.img + "_r", picture);
//   ImageManager::LoadImageForKey(key, picture, [this](const TexturePtr& texture) { ... });
//
// All answers come on the game's thread: at once for a picture that is in use, else over the next frames. A
// view shows only what was asked for last: asking again, even for no picture, gives up what is on its way and
// empties the view. Until the answer the small picture ("_r") holds the place of a large one, or else the
// `standIn` of a `TarvoRawImage`. Clearing a view or showing something else in it gives its request up, too,
// and so does its end; the callback then stays silent.
//
// A picture that the network couldn't bring counts as missing at first, and comes into its view later: the
// callback hears of both.
//
// One from the disk that the operator may have drawn anew is shown all the same, and fetched for the next
// time.
class ImageManager : public Singleton<ImageManager> {
 public:
  using Callback = ImageRequest::Callback;  // null when there is no such picture
  using KeyCallback =
      std::function<void(const TexturePtr& texture, const ImageRequestPtr& download, const std::string& key)>;

  // Without a view and callback it only fetches the file, for later. Null when nothing is to be loaded.
  static ImageRequestPtr LoadImageForKey(const std::string& key, Image* image = nullptr,
                                         Callback callback = {});
  static ImageRequestPtr GetImageForKey(const std::string& key, KeyCallback callback);
  static void ShowShipped(Image& image, const std::string& path);  // a sprite's; empty for no picture
  // Opaque and untinted. Without a texture the view keeps what it shows.
  static void ApplyTextureToImage(Image* image, const TexturePtr& texture, bool greyscale = false,
                                  const std::string& key = "");
  static void GiveUp(const Image& image);  // what is on its way to this view

  static std::string AddressOf(const std::string& key);

  SharedTextures textures;
  Event<> askAgain;  // pictures that didn't come may come now
  size_t Loading() const { return loaders.size(); }
  void WaitUntilSaved() { thread.WaitUntilIdle(); }

  void Awake() override;
  void Update() override;

 private:
  static constexpr int downloadsAtOnce = 6, answersPerFrame = 2;
  static constexpr double pause = 5;  // seconds before pictures that didn't come are asked for again

  void Add(const ImageRequestPtr& request, bool onlyFetches);
  void Load(const ImageRequestPtr& request, bool onlyFetches);
  void Answer(const ImageLoader& loader);
  void AskAgain();

  ImageThread thread{ImageLoader::filekeysSaving};
  std::vector<std::shared_ptr<ImageLoader>> loaders;  // in the order of asking
  std::vector<ImageRequestPtr> unanswered;            // to be asked for again
  std::optional<double> nextTry;
};
