// The part of CraftingBuildView that turns the chosen cards into a job.
#include "account/CustomerManager.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "cards/ownership/CardSummaryManager.h"
#include "crafting/CraftingBuildView.h"
#include "crafting/CraftingConfirmPopup.h"
#include "crafting/formulas/CraftedCard.h"
#include "crafting/formulas/CraftingRequests.h"
#include "crafting/formulas/Generators.h"
#include "crafting/ingredients/LastCardWarningPopup.h"
#include "crafting/ingredients/ProtectedCardPopup.h"
#include "ui/overlay/LoadingView.h"

void CraftingBuildView::MakeButtonPressed() {
  if (making.Running()) return;
  if (!fusionMatchResponse) return StartFusionMatchRequest();
  StartRoutine(Make());
}

Routine CraftingBuildView::Make() {
  const FusionMatchResponse match = *fusionMatchResponse;
  const auto owned = CardSummaryManager::Instance();
  std::vector<int> cards;
  for (const CardModel& card : craftingCardModels) cards.push_back(card->id);
  if (!co_await CraftingConfirmPopup::AskToCraft(match, craftingGenerator, NeedsWarning())) co_return;
  if (const auto kept = owned->ProtectedAmong(cards); !kept.empty()) {
    if (!co_await ProtectedCardPopup::AskToRelease("One or more of your cards are pr", kept)) co_return;
  } else if (const auto last = owned->LastAmong(cards); !last.empty()) {
    if (!co_await LastCardWarningPopup::Ask("You will have no more of these cards if crafting", last))
      co_return;
  }
  if (CheckIfNineCardsAdded()) making = StartRoutine(StartFusion(match));  // else one has gone meanwhile
}

Routine CraftingBuildView::StartFusion(FusionMatchResponse match) {
  const LoadingView loading;
  const std::vector<std::string> codes = Codes();
  const auto start = co_await Send<CraftingFusionStartRequest>(match.formulaId, codes, craftingGenerator);
  CustomerManager::Instance()->UpdateCustomerCurrency();
  maybeMade = !start->HasAnswer();
  if (!start->succeeded) {
    UpdateOwnership({});  // perhaps only the answer was lost
    if (maybeMade) co_return;
    co_await Send<CraftingFusionContainersRequest>();
    Customer* player = Customer::Instance();
    if (player && !player->Get<CraftingSlots>().HasRoom(craftingGenerator)) LeaveCraftBuilding();
    co_return;
  }
  const auto slots = Send<CraftingFusionContainersRequest>();  // which show it then
  co_await start->cardsUpdated;
  co_await slots;
  if (craftingGenerator == Generators::instant) {
    // Should this fail, the card waits in its slot.
    const auto claim = co_await Send<ClaimFusionRequest>(start->answer.fusionId);
    if (claim->succeeded) {
      co_await claim->cardsUpdated;
      CraftedCard::Reveal(claim->answer, codes);
    }
  }
  LeaveCraftBuilding();
}

// One of the cards is worth as much as what it becomes.
bool CraftingBuildView::NeedsWarning() const {
  const int tier = fusionMatchResponse->output.wild.rarityTier;
  return AppStaticData::Get().showCraftingWarning() && tier >= 1 && tier <= 3 &&
         std::ranges::any_of(craftingCardModels,
                             [tier](const CardModel& card) { return card && card->rarity >= tier; });
}
