#include "crafting/FusedProductViewController.h"

#include "app/AppStaticData.h"
#include "cards/ownership/CardSummaryManager.h"
#include "cards/views/CardManagerView.h"
#include "crafting/reveal/VFXFusionV2.h"
#include "engine/core/Binder.h"
#include "engine/ui/Clips.h"
#include "engine/ui/ComponentTypes.h"
#include "social/sharing/ShareViewController.h"
#include "ui/audio/Sounds.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<FusedProductViewController> registered;
}

void FusedProductViewController::Bind(Binder& bind) {
  bind("cardManagerView", cardManagerView)("stage", playableDirector)("backgroundImage", backgroundImage);
  bind("loadingSpinner", loadingSpinner)("newTag", newTag);
  bind.Action("ShowRarity", &FusedProductViewController::ShowRarity);
  bind.Action("FlipPressed", [this](Object&) { cardManagerView->flippableObject->Flip(); });
  bind.Action("ShareButtonPressed", &FusedProductViewController::ShareButtonPressed);
  bind.Action("CloseScene", &FusedProductViewController::CloseScene);
}

void FusedProductViewController::Start() {
  CanvasOverlay::Instance()->KeepTopFree(object());  // no banner covers the new card
  AppStaticData& app = AppStaticData::Get();
  LoadBackground(std::exchange(app.craftingBackground, {}));
  card = DatabaseManager::GetCardModel(std::atoi(std::exchange(app.fusionCardModelID, {}).c_str()));
  if (card) StartRoutine(Reveal());
}

void FusedProductViewController::LoadBackground(const std::string& key) {
  backgroundLoaded = key.empty();
  // One that can't be had keeps nobody waiting.
  if (!key.empty())
    ImageManager::LoadImageForKey(key, backgroundImage,
                                  [this](const TexturePtr&) { backgroundLoaded = true; });
}

Routine FusedProductViewController::Reveal() {
  const auto owned = CardSummaryManager::Instance();
  const RWCardSummary* summary = owned ? owned->GetCardSummary(card->id) : nullptr;
  newTag->SetActive(!summary || summary->count == 0 || summary->IsCardNew(world().clock.UtcNow()));
  cardManagerView->forceOwned = true;
  cardManagerView->LoadCardModel(card);
  cardManagerView->flippableObject->SetEnabled(false);  // until it can be seen
  constexpr double patience = 5;
  co_await Until([this] { return backgroundLoaded && cardManagerView->frontFace->Complete(); }, patience);
  loadingSpinner->SetActive(false);
  if (auto* fusion = object().GetInParent<VFXFusionV2>()) co_await fusion->LoadAndPlayAnimation();
  Sounds::Play("Pack Open");
  playableDirector->Play("reveal");
}

void FusedProductViewController::ShowRarity() {
  Sounds::Play("Reward");
  cardManagerView->flippableObject->SetEnabled(true);
  cardManagerView->ShowCardRarityEffect(card->rarityTier());
  if (card->acquireType == "limited") cardManagerView->ShowLimitedEffect(card->albumKey);
}

void FusedProductViewController::ShareButtonPressed() {
  const bool isFusion = object().GetInParent<VFXFusionV2>() != nullptr;
  if (card)
    ShareViewController::ShareCard(card->id, isFusion ? "single_card_fusion" : "single_card_crafting");
}

void FusedProductViewController::CloseScene() {
  HomeScreenSceneLoader::Leave(world().scenes.SceneOf(object()));
}
