#include "cards/views/CardFace.h"

#include "app/AppStaticData.h"
#include "engine/core/Binder.h"
#include "engine/core/Tween.h"
#include "engine/core/World.h"
#include "ui/images/ImageManager.h"

namespace {
constexpr double fadeSeconds = 0.4;
}

void CardFace::Bind(Binder& bind) {
  bind.Optional("loadingImage", loadingImage);
  bind.Value("loadOnEnable", loadOnEnable);
  bind.Action("LaunchAR", &CardFace::LaunchAR);
}

void CardFace::Awake() {
  if (ImageManager* images = ImageManager::Instance())
    images->askAgain.Add(this, [this] {
      if (cardModel && !Complete() && object().ActiveSelf()) Load();
    });
}

void CardFace::OnEnable() {
  if (loadOnEnable && cardModel && cardModel->id != 0) Load();
}

void CardFace::SetCardData(CardModel card, Shared<RWCollection> itsCollection) {
  if (forceOwned && card == cardModel) return;
  cardModel = std::move(card);
  collection = std::move(itsCollection);
  Load();
}

void CardFace::Load() {
  CoverWithLoadingImage();
  ComposeCard();
}

void CardFace::ComposeCard() {
  object().SetActive(true);
  CardFace::CardRecycled();  // what an earlier composition still waits for doesn't count for this one
  imageLayers = imageLayersLoaded = 0;
  CoverWithLoadingImage();
}

void CardFace::CoverWithLoadingImage() {
  if (!loadingImage) return;
  uncovering.Kill();
  loadingImage->object().SetActive(true);
  loadingImage->color.a = 1;
}

void CardFace::Composed() {
  if (!Complete()) return;
  uncovering.Kill();
  DisableLoadingImage();
}

void CardFace::imageLoaded(const ImageRequestPtr& request, bool increment) {
  std::erase(imageRequests, request);
  if (!increment) return;
  ++imageLayersLoaded;
  if (!Complete() || !loadingImage) return;
  // A flung list would draw each of its fading cards anew in every frame.
  if (!fullSize) return DisableLoadingImage();
  uncovering.Kill();
  uncovering =
      TweenTo(loadingImage, Property::Opacity, 0, fadeSeconds).OnComplete([this] { DisableLoadingImage(); });
}

void CardFace::LaunchAR() {
  AppStaticData::Get().cardInSpace = cardModel->id;
  world().scenes.Load("arExperience", SceneMode::Add);
}

bool CardFace::Settled() const {
  if (std::ranges::any_of(imageRequests, [](const auto& request) { return request && request->Pending(); }))
    return false;
  return !Complete() || !loadingImage || !loadingImage->object().ActiveSelf();
}

void CardFace::DisableLoadingImage() {
  if (loadingImage) loadingImage->object().SetActive(false);
}

void CardFace::CardRecycled() {
  for (const ImageRequestPtr& request : std::exchange(imageRequests, {})) request->Abort();
}

void CardFace::LoadLayer(const Ref<Image>& view, std::string& wantedKey, const std::string& key,
                         bool greyscale) {
  wantedKey = key;
  const auto put = [view, greyscale](const TexturePtr& texture, const std::string& shownKey) {
    ImageManager::ApplyTextureToImage(view, texture, greyscale, shownKey);
    if (view) view->SetEnabled(true);
  };
  // What lists show stands in for the large one until that comes, and if it doesn't.
  const std::string small = fullSize && !key.ends_with("_r") ? key + "_r" : "";
  ImageManager* images = ImageManager::Instance();
  const TexturePtr standIn = images ? images->textures.Find(small) : nullptr;
  if (standIn) {
    put(standIn, small);
    imageLoaded(nullptr, true);
  }
  const bool covered = !standIn;
  const auto show = [this, view, greyscale, key, small, put, covered, &wantedKey](
                        const TexturePtr& texture, const ImageRequestPtr& request, const std::string&) {
    const bool wanted = texture && key == wantedKey;
    if (wanted) put(texture, key);
    imageLoaded(request, wanted && covered);
    if (!texture && key == wantedKey && covered && !small.empty())
      LoadLayer(view, wantedKey, small, greyscale);  // perhaps it is on the device
  };
  const ImageRequestPtr request = ImageManager::GetImageForKey(key, show);
  if (request && request->Pending()) imageRequests.push_back(request);
}

void CardFace::LoadLogo(const Ref<Image>& view, std::string& wantedKey) {
  const std::string key = collection ? collection->GetAsset("team_logo") + (fullSize ? "" : "_r") : "";
  // Until it is there nothing is shown, rather than a white box or another collection's.
  if (view && (key.empty() || key != wantedKey)) view->SetEnabled(false);
  if (key.empty() || !view) return imageLoaded(nullptr, true);
  LoadLayer(view, wantedKey, key, false);
}
