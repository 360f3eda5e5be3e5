#include "cards/lists/CardOwnershipView.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"

namespace {

Registered<CardOwnershipView> registered;

// The names that the albums have in the sprites of tags. Empty for an album without tags of its own.
std::string ThemeOf(const std::string& albumKey) {
  static const std::unordered_map<std::string, std::string> themes = {
      {"SEA", "oas"},   {"SCI", "sci"},   {"SPA", "spa"}, {"PAL", "pal"}, {"GEO", "geo"},
      {"TECH", "tech"}, {"ARTS", "arts"}, {"LOL", "lol"}, {"EXP", "his"}};
  const auto found = themes.find(albumKey);
  return found == themes.end() ? "" : found->second;
}

const RWCardSummary* SummaryOf(const RWCardModel& card) {
  const auto manager = CardSummaryManager::Instance();
  return manager ? manager->GetCardSummary(card.id) : nullptr;
}

bool IsOwned(const RWCardModel& card) {
  const auto manager = CardSummaryManager::Instance();
  return manager && manager->IsCardOwned(card.id);
}

}  // namespace

void CardOwnershipView::Bind(Binder& bind) {
  bind("newObject", newObject)("duplicatesContainer", duplicatesContainer)("lockedObject", lockedObject);
  bind("progressContainer", progressContainer)("duplicatesText", duplicatesText)("lockedText", lockedText);
  bind("favouriteObject", favouriteObject)("ingredientObject", ingredientObject)(
      "progressBarText", progressBarText)("progressBar", progressBar);
  bind("duplicatesContainer", duplicatesTagImage)("lockedObject", lockedTagImage);
  bind("progressContainer", fusionProgressContainerImage);
}

void CardOwnershipView::Show(const CardModel& card, bool justRevealed) {
  object().SetActive(card != nullptr);
  if (!card) return;
  ShowTags(card, justRevealed);
  progressContainer->SetActive(card->IsFusion());
  if (card->IsFusion()) ShowFusion(*card);
}

void CardOwnershipView::ShowTags(const CardModel& card, bool justRevealed) {
  if (const std::string theme = ThemeOf(card->albumKey); !theme.empty()) {
    for (const auto& tag : {duplicatesTagImage, lockedTagImage})
      tag->SetSprite("Cards/Tags/" + theme + "Tag");
    fusionProgressContainerImage->SetSprite("Cards/Tags/" + theme + "FusionProgress");
  }
  const RWCardSummary* summary = SummaryOf(*card);
  const int count = summary ? summary->count : 0, locked = summary ? summary->count_locked : 0;
  const bool owned = IsOwned(*card);
  const bool isNew = summary && summary->IsCardNew(world().clock.UtcNow());
  newObject->SetActive((owned && isNew) || (justRevealed && count == 0));
  duplicatesContainer->SetActive(owned);
  duplicatesText->SetText(std::to_string(count));
  lockedObject->SetActive(locked > 0);
  lockedText->SetText(std::to_string(locked));
  ingredientObject->SetActive(card->IsComponent() && !card->IsFusion());
  const Customer* player = Customer::Instance();
  favouriteObject->SetActive(player && std::ranges::count(player->favouriteCmids, card->id) > 0);
}

void CardOwnershipView::ShowFusion(const RWCardModel& card) {
  const RWCardSummary* summary = SummaryOf(card);
  const int have = summary ? summary->fusionHave : 0, need = summary ? summary->fusionNeed : 0;
  const std::string text = need == 0      ? "0"  // the player has never had an ingredient
                           : have == need ? Localised::Of("READY")
                                          : fmt::format("{} / {}", have, need);
  ShowProgress(text, have, need, "fusionCard");
}

void CardOwnershipView::ShowIngredient(const CardModel& card, int have, int need) {
  Show(card);
  if (!card) return;
  duplicatesContainer->SetActive(false);
  ingredientObject->SetActive(false);
  progressContainer->SetActive(true);
  ShowProgress(fmt::format("{} / {}", have, need), have, need, "fusionIngredient");
}

void CardOwnershipView::ShowProgress(const std::string& text, int have, int need, ThemeColour colour) {
  progressBarText->SetText(text);
  progressBar->object().SetActive(have > 0 && need > 0);
  const float part = need > 0 ? static_cast<float>(have) / static_cast<float>(need) : 0;
  progressBar->object().rect.SetAnchors({0, 0}, {std::min(part, 1.0f), 1});
  progressBar->color = Theme::Get().ColorOf(colour);
}
