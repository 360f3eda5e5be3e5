#include "ui/images/ImageManager.h"

#include "app/AppStaticData.h"
#include "engine/data/Files.h"
#include "services/Services.h"
#include "services/WebAddress.h"
#include "ui/images/TarvoRawImage.h"

namespace {
bool IsNoPicture(const std::string& key) { return key.empty() || key == "_r" || key == "_q"; }

void Empty(Image& image) {
  const auto* view = dynamic_cast<TarvoRawImage*>(&image);
  ImageManager::ShowShipped(image, view ? view->standIn : "");
}
}  // namespace

void ImageManager::Awake() {
  world().lowMemory.Add(this, [this] { textures.DropUnused(); });
}

std::string ImageManager::AddressOf(const std::string& key) {
  if (key.starts_with("http")) return key;
  std::string address = AppStaticData::Get().cdnPath() + "/filekey/";
  std::string part;
  for (size_t i = 0; i < key.size(); ++i) {
    if (i == 2 || i == 4 || key[i] == '/') address += EncodeAddressPart(std::exchange(part, {})) + "/";
    if (key[i] != '/') part += key[i];
  }
  return address + EncodeAddressPart(part);
}

ImageRequestPtr ImageManager::LoadImageForKey(const std::string& key, Image* image, Callback callback) {
  ImageManager* manager = Instance();
  if (!manager || IsNoPicture(key)) {
    if (image) Empty(*image);
    if (callback) callback(nullptr);
    return nullptr;
  }
  // What is in memory takes the former picture's place at once. For a large one the small one holds it.
  if (image && !manager->textures.Find(key)) {
    Empty(*image);
    const std::string small = key + "_r";
    ApplyTextureToImage(image, manager->textures.Find(small), false, small);
  }
  const bool onlyFetches = !image && !callback;
  auto request = std::make_shared<ImageRequest>(key, image, std::move(callback));
  if (auto* view = dynamic_cast<TarvoRawImage*>(image)) view->Await(request);
  manager->Add(request, onlyFetches);
  return request;
}

ImageRequestPtr ImageManager::GetImageForKey(const std::string& key, KeyCallback callback) {
  ImageManager* manager = Instance();
  if (!manager || IsNoPicture(key)) {
    callback(nullptr, nullptr, "");
    return nullptr;
  }
  auto request = std::make_shared<ImageRequest>(key, nullptr, Callback());
  request->callback = [callback = std::move(callback), self = std::weak_ptr(request),
                       key](const TexturePtr& texture) { callback(texture, self.lock(), key); };
  manager->Add(request, false);
  return request;
}

void ImageManager::ShowShipped(Image& image, const std::string& path) {
  if (auto* view = dynamic_cast<TarvoRawImage*>(&image)) return view->LoadTextureResource(path);
  GiveUp(image);
  image.SetTexture(nullptr);
  image.SetSprite(path);
  image.color = path.empty() ? Color::Clear() : Color::White();  // rather than a white box
}

void ImageManager::ApplyTextureToImage(Image* image, const TexturePtr& texture, bool greyscale,
                                       const std::string& key) {
  if (!image || !texture) return;
  if (auto* view = dynamic_cast<TarvoRawImage*>(image)) {
    view->SetTexture(texture);
    view->fileKey = key;
  } else {
    GiveUp(*image);
    image->SetTexture(texture);
  }
  image->color = Color::White();
  if (greyscale || image->material) image->SetMaterial("_GreyScale", greyscale ? 1.0f : 0.0f);
}

void ImageManager::GiveUp(const Image& image) {
  ImageManager* manager = Instance();
  if (!manager) return;
  for (const auto& loader : manager->loaders) {
    for (const ImageRequestPtr& request : loader->requests) {
      if (request->view.Get() == &image) request->Abort();
    }
  }
  std::erase_if(manager->unanswered, [&](const auto& request) { return request->view.Get() == &image; });
}

void ImageManager::Add(const ImageRequestPtr& request, bool onlyFetches) {
  if (const TexturePtr texture = textures.Find(request->key)) {
    if (request->view) ApplyTextureToImage(request->view, texture, false, request->key);
    return request->Answer(texture);
  }
  if (!Services::Opened()) return request->Answer(nullptr);
  Load(request, onlyFetches);
}

void ImageManager::Load(const ImageRequestPtr& request, bool onlyFetches) {
  auto loader = std::find_if(loaders.begin(), loaders.end(),
                             [&](const auto& one) { return one->key == request->key && !one->Finished(); });
  if (loader == loaders.end()) {
    const auto file = Services::Current().data / "images" / EncodeFileName(request->key);
    loader = loaders.insert(loaders.end(),
                            std::make_shared<ImageLoader>(request->key, AddressOf(request->key), file));
  }
  (*loader)->requests.push_back(request);
  (*loader)->onlyFetches &= onlyFetches;
}

void ImageManager::AskAgain() {
  nextTry.reset();
  for (const ImageRequestPtr& request : std::exchange(unanswered, {}))
    if (request->Wanted()) Add(request, false);
  askAgain();
}

void ImageManager::Update() {
  if (nextTry && world().clock.time >= *nextTry && Services::Current().network->Reachable()) AskAgain();
  std::erase_if(loaders, [](const auto& loader) { return loader->GivenUp(); });
  auto downloads =
      std::count_if(loaders.begin(), loaders.end(), [](const auto& loader) { return loader->Downloading(); });
  int answers = 0;
  for (const auto& loader : std::vector(loaders)) {  // answers ask for more
    const bool downloading = loader->Downloading();
    // What nobody waits for leaves room to the others.
    loader->Step(thread, downloads < (loader->onlyFetches ? downloadsAtOnce / 2 : downloadsAtOnce),
                 world().clock.DrivenByHand());
    downloads += loader->Downloading() - downloading;
    if (!loader->Finished()) continue;
    Answer(*loader);  // still in the list: an answer may give up those that come after it
    std::erase(loaders, loader);
    if (loader->texture && ++answers == answersPerFrame) break;
  }
}

void ImageManager::Answer(const ImageLoader& loader) {
  if (loader.texture) textures.Add(loader.key, loader.texture);
  if (loader.unanswered) nextTry = world().clock.time + pause;
  for (const ImageRequestPtr& request : loader.requests) {
    if (!request->Wanted()) continue;
    if (request->view) ApplyTextureToImage(request->view, loader.texture, false, loader.key);
    if (loader.unanswered && request->view)
      unanswered.push_back(
          std::make_shared<ImageRequest>(loader.key, request->view.Get(), request->callback));
    request->Answer(loader.texture);
  }
  if (loader.isOld) Load(std::make_shared<ImageRequest>(loader.key, nullptr, Callback()), true);
}
