#include "crafting/CraftingConfirmPopup.h"

#include "app/Localised.h"
#include "crafting/formulas/CraftingRecords.h"
#include "crafting/formulas/Generators.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<CraftingConfirmPopup> registered;

// By what stands in the job's description; a limited card may be rare as well.
constexpr std::pair<const char*, const char*> tags[] = {{"limited", "Crafting/unknownLimitedRarityTag"},
                                                        {"rare", "Crafting/rareTag"},
                                                        {"epic", "Crafting/epicTag"},
                                                        {"legendary", "Crafting/legendaryTag"}};

}  // namespace

void CraftingConfirmPopup::Bind(Binder& bind) {
  BasicPopupController::Bind(bind);
  bind("rarityImage", rarityImage)("timeLabel", timeLabel)("warningLabel", warningLabel);
}

CraftingConfirmPopup& CraftingConfirmPopup::Open(const std::string& question, int64_t seconds) {
  auto& popup = CanvasOverlay::Instance()->Open<CraftingConfirmPopup>("Crafting/CraftingConfirmPopup");
  popup.SetTexts("", question);
  popup.timeLabel->SetText(Generators::ClockTime(seconds).Text());
  return popup;
}

Answer<bool> CraftingConfirmPopup::AskToCraft(const FusionMatchResponse& match, int generator, bool warning) {
  const FusionOutputFormat& output = match.output.wild;
  auto& popup = Open(Localised::Of("You are about to craft [Name] ca", output.plainText),
                     match.CraftDuration(generator));
  ImageManager::LoadImageForKey(output.image, popup.rarityImage);
  popup.warningLabel->SetActive(warning);
  return popup.OfferChoice("Craft");
}

Answer<bool> CraftingConfirmPopup::AskToCancel(const Fusion& job) {
  const auto left = [ready = job.dateReady] {
    return std::max<int64_t>((ready - World::Current().clock.UtcNow()) / 1000, 0);
  };
  auto& popup = Open(Localised::Of("You are about to cancel crafting", job.output), left());
  popup.object().Find("returnedLabel")->SetActive(true);
  popup.Every(1, [&popup, left] { popup.timeLabel->SetText(Generators::ClockTime(left()).Text()); });
  // The picture's key names the rarity in every language.
  const std::string description = ToLower(job.output + " " + job.outputImage);
  for (const auto& [word, tag] : tags) {
    if (description.find(word) == std::string::npos) continue;
    popup.rarityImage->LoadTextureResource(tag);
    break;
  }
  return popup.OfferWarned("Stop crafting", "Keep crafting");
}
