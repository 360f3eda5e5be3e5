#include "crafting/CraftingBuildView.h"

#include "account/Customer.h"
#include "app/Backend.h"
#include "app/Localised.h"
#include "cards/lists/DeckSelectedCardCell.h"
#include "cards/ownership/CardSummaryManager.h"
#include "crafting/CraftingCardManagerRowCellView.h"
#include "crafting/formulas/CraftingRequests.h"
#include "crafting/formulas/Generators.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/TweenPlayer.h"
#include "services/Services.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/popups/BasicPopupController.h"
#include "ui/popups/HelpPopupController.h"
#include "ui/widgets/EmptyStateHelper.h"
#include "ui/widgets/SearchContainerController.h"

namespace {

Registered<CraftingBuildView> registered;
const std::string duplicates{NameOf(Criteria::DUPLICATES)};

// Only cards that packs hold, and none of the rarities beyond legendary.
struct CraftingCards : CardListPipeline {
  void ManualFilterOut() override {
    constexpr int legendary = 3;
    std::erase_if(lists.filteredCardModels, [](const CardModel& card) {
      const std::string& from = card->acquireType;
      return card->rarity > legendary || from == "limited" || from == "crafted" || from == "level" ||
             from == "referral";
    });
  }
};

}  // namespace

void CraftingBuildView::Bind(Binder& bind) {
  CardCollectionViewController::Bind(bind);
  bind("place", places)("makeButton", makeButton)("makeButton", makePulse);
  bind("autoCompleteButton", autoCompleteButton)("clearAllButton", clearAllButton);
  bind("generatorImage", generatorImage)("fillImage", fillImage)("borderImage", borderImage);
  bind("rarityImage", rarityImage)("rarityLabel", rarityLabel);
  bind("progressLabel", progressLabel)("requiredTimeLabel", requiredTimeLabel);
  bind("matchLoadingIndicator", matchLoadingIndicator);
  bind.Action("MakeButtonPressed", &CraftingBuildView::MakeButtonPressed);
  bind.Action("AutoCompleteDeckButtonPressed", &CraftingBuildView::AutoCompleteDeckButtonPressed);
  bind.Action("ClearAllSelectedCardsButtonPressed", &CraftingBuildView::ClearAllSelectedCardsButtonPressed);
  bind.Action("BackButtonPressed", &CraftingBuildView::BackButtonPressed);
}

void CraftingBuildView::Start() {
  forCrafting = true;
  CardCollectionViewController::Start();
  Backend::Current().answeredLate.Add(this, [this](const std::string& path) {
    if (maybeMade && path.starts_with("fusion/start/")) LeaveCraftBuilding();
  });
  for (size_t i = 0; i < places.size(); ++i) {
    places[i]->index = static_cast<int>(i);
    places[i]->zoomView = zoomView;
    places[i]->pressed.Add(this, [this](int index) {
      craftingCardModels[static_cast<size_t>(index)] = nullptr;
      ChoiceChanged();
    });
  }
  scroller->listScrolled.Add(this, [this](float position) {
    if (position >= 5) ChoosingCardCell::ClosePopupsIn(*scroller);
  });
  ShowChoice();
  Explain();
}

// Once to every player.
void CraftingBuildView::Explain() {
  const Customer* player = Customer::Instance();
  if (!player) return;
  Preferences& device = Services::Current().preferences;
  const std::string shown = player->custId + "_show_crafting_popup";
  if (device.GetInt(shown) == 1) return;
  device.SetInt(shown, 1);
  After(0.3, [] { HelpPopupController::Open(HelpPopupController::Crafting); });
}

void CraftingBuildView::Open(int generator) {
  craftingGenerator = generator;
  if (const auto* kind = Generators::Find(generator))
    for (const auto& image : {generatorImage, fillImage}) image->SetSprite(kind->picture);
  if (Started()) Setup();
}

// --- The list ---

std::unique_ptr<CardListPipeline> CraftingBuildView::CreatePipeline() {
  OfferDuplicates();  // there may be others by now, or the player has cleared all filters
  return std::make_unique<CraftingCards>();
}

void CraftingBuildView::OfferDuplicates() {
  const auto owned = CardSummaryManager::Instance();
  if (!owned) return;
  filterCriteraDictionary.insert_or_assign(duplicates, {.criteriaEnum = Criteria::DUPLICATES,
                                                        .values = owned->GetUnlockedDuplicateCMIDs(),
                                                        .permanent = true});
}

// Some of the chosen cards may be gone. Those of a craft that begins are busy, as they should be.
void CraftingBuildView::CardsShown() {
  const auto owned = CardSummaryManager::Instance();
  if (!owned || making.Running() || maybeMade) return ShowChoice();
  const int before = Chosen();
  for (CardModel& card : craftingCardModels)
    if (card && CountOfSameCardInList(card->id) > owned->UnlockedCountForCardModel(card->id)) card = nullptr;
  Chosen() < before ? ChoiceChanged() : ShowChoice();
}

void CraftingBuildView::ShowEmptyState() { emptyState->ShowEmptyState(EmptyStateEnum::CRAFTING); }

// --- Choosing ---

int CraftingBuildView::Chosen() const {
  return CRAFTING_SIZE - static_cast<int>(std::ranges::count(craftingCardModels, nullptr));
}

int CraftingBuildView::CountOfSameCardInList(int cmid) const {
  return static_cast<int>(
      std::ranges::count_if(craftingCardModels, [&](auto& card) { return card && card->id == cmid; }));
}

std::vector<std::string> CraftingBuildView::Codes() const {
  std::vector<std::string> codes;
  for (const CardModel& card : craftingCardModels)
    if (card) codes.push_back(card->code);
  return codes;
}

void CraftingBuildView::AddCardToCraftingCardsList(const CardModel& card) {
  const auto place = std::ranges::find(craftingCardModels, nullptr);
  if (place == craftingCardModels.end()) return;
  *place = card;
  ChoiceChanged();
}

void CraftingBuildView::RemoveCardFromCraftingCardsList(int cmid) {
  const auto last = std::find_if(craftingCardModels.rbegin(), craftingCardModels.rend(),
                                 [&](const CardModel& card) { return card && card->id == cmid; });
  if (last == craftingCardModels.rend()) return;
  *last = nullptr;
  ChoiceChanged();
}

void CraftingBuildView::Release(int cmid) {
  releasedCards.insert(cmid);
  scroller->RefreshActiveCellViews();
}

// The least rare card that can be spared: one of each before a second copy, and never the last one.
CardModel CraftingBuildView::NextToFill() const {
  const auto owned = CardSummaryManager::Instance();
  CardModel best;
  std::pair<int, int> bestRank;
  for (const CardModel& card : Lists().searchCardModels) {
    const std::pair rank(card->rarity, CountOfSameCardInList(card->id));
    const bool spare = rank.second + 1 < owned->UnlockedCountForCardModel(card->id);
    if (!spare || owned->IsCardProtected(card->id) || (best && rank >= bestRank)) continue;
    best = card;
    bestRank = rank;
  }
  return best;
}

void CraftingBuildView::AutoCompleteDeckButtonPressed() {
  while (!CheckIfNineCardsAdded()) {
    const CardModel next = NextToFill();
    if (!next) break;
    *std::ranges::find(craftingCardModels, nullptr) = next;
  }
  ChoiceChanged();
}

void CraftingBuildView::ClearAllSelectedCardsButtonPressed() {
  craftingCardModels.fill(nullptr);
  ChoiceChanged();
}

void CraftingBuildView::ChoiceChanged() {
  ++matchesAsked;  // an answer under way is about other cards
  waitsForMatch = false;
  fusionMatchResponse.reset();
  ShowChoice();
  if (CheckIfNineCardsAdded()) StartFusionMatchRequest();
}

void CraftingBuildView::ShowChoice() {
  const int chosen = Chosen();
  for (size_t i = 0; i < places.size(); ++i) places[i]->Show(craftingCardModels[i]);
  scroller->RefreshActiveCellViews();
  progressLabel->SetText(fmt::format("{}/{}", chosen, CRAFTING_SIZE));
  TweenTo(fillImage, &Image::fillAmount, static_cast<float>(chosen) / CRAFTING_SIZE, 0.5);
  clearAllButton->SetInteractable(chosen > 0);
  autoCompleteButton->SetInteractable(!CheckIfNineCardsAdded() && NextToFill());
  ShowMatch();
}

// --- What it becomes ---

void CraftingBuildView::StartFusionMatchRequest() {
  waitsForMatch = true;
  ShowMatch();
  Send<FusionMatchRequest>(Codes()).Then(this, [this, asked = matchesAsked](const auto& match) {
    if (asked != matchesAsked) return;
    waitsForMatch = false;
    const FusionMatchResponse& answer = match->answer;
    if (answer.formulaId != 0 && !answer.earlyCompletionCode.empty()) fusionMatchResponse = answer;
    ShowMatch();
  });
}

void CraftingBuildView::ShowMatch() {
  const bool known = fusionMatchResponse.has_value();
  makeButton->SetInteractable(CheckIfNineCardsAdded() && !waitsForMatch);  // to ask again, at least
  known ? makePulse->Play() : makePulse->Pause();
  matchLoadingIndicator->SetActive(waitsForMatch);
  rarityImage->object().SetActive(known);
  progressLabel->object().SetActive(!known && !waitsForMatch);
  if (!known) {
    ImageManager::LoadImageForKey("", borderImage);
    rarityLabel->SetText("");
    return requiredTimeLabel->SetText("");
  }
  const FusionOutputFormat& output = fusionMatchResponse->output.wild;
  ImageManager::LoadImageForKey(output.image, rarityImage);
  ImageManager::LoadImageForKey(output.border, borderImage);
  rarityLabel->SetText(output.plainText);
  const Generators::ClockTime time(fusionMatchResponse->CraftDuration(craftingGenerator));
  requiredTimeLabel->SetText(
      Localised::Of("Required time:\n[NUMBER]:[NUMBER]:[NUMBER]", time.hours, time.minutes, time.seconds));
}

// --- Leaving ---

void CraftingBuildView::BackButtonPressed() {
  if (Chosen() == 0 || maybeMade) return LeaveCraftBuilding();  // the slots show what came of it
  BasicPopupController::Ask(Localised::Of("Leave crafting?"),
                            Localised::Of("The cards that you chose stay yours."), "Leave")
      .Then(this, [this](bool leave) {
        if (leave) LeaveCraftBuilding();
      });
}

void CraftingBuildView::LeaveCraftBuilding() {
  maybeMade = false;
  releasedCards.clear();
  ClearFilters();
  searchContainer->Clear();
  ClearAllSelectedCardsButtonPressed();
  finished();
}
