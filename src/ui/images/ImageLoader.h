#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/ui/Image.h"
#include "services/Network.h"
#include "ui/images/ImageThread.h"

class ImageLoader;

// Somebody's wish for a picture. Given up, it never answers.
class ImageRequest {
 public:
  using Callback = std::function<void(const TexturePtr& texture)>;

  const std::string key;

  ImageRequest(std::string key, Image* view, Callback callback);
  void Abort() { state = State::Aborted; }
  bool Pending() const { return state == State::Waiting; }

 private:
  friend class ImageLoader;
  friend class ImageManager;
  enum class State { Waiting, Done, Aborted } state = State::Waiting;

  bool Wanted() const;
  void Answer(const TexturePtr& texture);

  Ref<Image> view;
  bool hasView;
  std::string spriteBefore;  // a view that was given another picture meanwhile keeps it
  Callback callback;
};
using ImageRequestPtr = std::shared_ptr<ImageRequest>;

// Brings one picture from the disk, or else from the network, for all who asked for it.
class ImageLoader {
 public:
  static SavingFiles filekeysSaving;

  ImageLoader(std::string key, std::string address, std::filesystem::path file)
      : key(std::move(key)), address(std::move(address)), file(std::move(file)) {}
  ~ImageLoader();
  ImageLoader(const ImageLoader&) = delete;

  const std::string key;
  std::vector<ImageRequestPtr> requests;
  bool onlyFetches = true;  // nobody has asked to see it yet

  void Step(ImageThread& thread, bool mayDownload, bool waitsForThread);
  bool Downloading() const { return stage == Stage::Downloading; }
  bool Finished() const { return stage == Stage::Finished; }
  // True when it hasn't begun to download and nobody wants it any more.
  bool GivenUp() const;
  TexturePtr texture;
  bool unanswered = false;  // the picture may well exist
  bool isOld = false;       // what came from the disk may have been drawn anew since

 private:
  enum class Stage { Looking, Reading, Downloading, Decoding, Finished } stage = Stage::Looking;

  void Look(ImageThread& thread, bool mayDownload);
  void TakeAnswer(ImageThread& thread);
  void TakeTexture(ImageThread& thread, bool waitsForThread);

  const std::string address;
  const std::filesystem::path file;
  NetworkCallPtr call;
  ImageThread::WorkPtr work;
  bool wasDamaged = false;
};
