#include "crafting/CraftingViewController.h"

#include "account/Customer.h"
#include "account/CustomerManager.h"
#include "crafting/CraftingActiveGridController.h"
#include "crafting/CraftingBuildView.h"
#include "crafting/CraftingConfirmPopup.h"
#include "crafting/CraftingLockView.h"
#include "crafting/CraftingShopPopup.h"
#include "crafting/CraftingSlot.h"
#include "crafting/formulas/CraftedCard.h"
#include "crafting/formulas/CraftingRequests.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "links/PushNotificationHandler.h"
#include "ui/navigation/GenericCameraController.h"
#include "ui/navigation/GenericNavBarController.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/LoadingView.h"

namespace {

Registered<CraftingViewController> registered;

CraftingSlots& Slots() { return Customer::Instance()->Get<CraftingSlots>(); }

}  // namespace

void CraftingViewController::Bind(Binder& bind) {
  bind("slot", craftingSlots)("mainCanvas", mainCanvas)("loadingSpinner", loadingSpinner);
  bind("tryAgain", tryAgain);
  bind("views", camera)("navBar", navBar)("lockView", lockView);
  bind("craftingBuildView", craftingBuildView)("activeGrid", activeGrid);
  bind.Action("LoadCraftingFusionData", &CraftingViewController::LoadCraftingFusionData);
  bind.Action("NavBarBackButtonPressed", &CraftingViewController::NavBarBackButtonPressed);
}

void CraftingViewController::Start() {
  navBar->generatorsContainer->SetActive(true);
  for (const auto& slot : craftingSlots) {
    slot->startPressed.Add(this, &CraftingViewController::BeginCraftingButtonPressed);
    slot->jobPressed.Add(this, &CraftingViewController::ViewInProgressCraftForSlot);
    slot->cancelPressed.Add(
        this, [this](CraftingSlot& pressed) { StartRoutine(Cancel(*pressed.container.fusion)); });
    slot->claimPressed.Add(this,
                           [this](CraftingSlot& pressed) { StartRoutine(Claim(*pressed.container.fusion)); });
  }
  craftingBuildView->finished.Add(this, &CraftingViewController::ShowSlots);
  Slots().heard.Add(this, [this] {  // the player's other device may have begun a craft, or claimed one
    if (!CanvasOverlay::Instance()->LoadingViewActive()) PopulateSlotsWithContainers();
  });
  world().scenes.activeChanged.Add(
      this, [this](const std::string&, const std::string& to) { ActiveSceneChanged(to); });
  LoadCraftingFusionData();
}

// Back from the scene that has shown the new card.
void CraftingViewController::ActiveSceneChanged(const std::string& to) {
  const bool shown = to == world().scenes.SceneOf(object());
  mainCanvas->SetActive(shown);
  if (shown) LoadCraftingFusionData();
}

void CraftingViewController::NavBarBackButtonPressed() {
  camera->CurrentView() == 0 ? navBar->BackButtonPressed() : ShowSlots();
}

// --- The slots ---

void CraftingViewController::LoadCraftingFusionData() {
  PopulateSlotsWithContainers();  // with those known from before
  loadingSpinner->SetActive(Slots().containersList.empty());
  tryAgain->SetActive(false);
  CustomerManager::Instance()->UpdateCustomerCurrency();
  Send<CraftingFusionContainersRequest>().Then(this, [this](const auto&) {
    loadingSpinner->SetActive(false);
    if (!Customer::Instance()) return;
    PopulateSlotsWithContainers();
    tryAgain->SetActive(Slots().containersList.empty());
  });
}

void CraftingViewController::PopulateSlotsWithContainers() {
  const auto& containers = Slots().containersList;
  if (containers.empty()) return;  // nobody knows them yet
  for (size_t i = 0; i < std::min(containers.size(), craftingSlots.size()); ++i)
    craftingSlots[i]->SetupSlot(containers[i]);
  if (CraftingLockView::IsOpen()) {
    lockView->object().SetActive(false);
  } else {
    lockView->Initialise();
  }
}

void CraftingViewController::ShowSlots() {
  camera->MainButtonPressed();
  navBar->object().SetActive(true);
  LoadCraftingFusionData();
}

// --- Starting ---

void CraftingViewController::BeginCraftingButtonPressed(CraftingSlot& slot) {
  if (slot.container.IsFree()) return OpenBuilder(0);
  CanvasOverlay::Instance()
      ->Open<CraftingShopPopup>("Crafting/CraftingShopPopup")
      .chosen.Add(this, [this](int generator) { BeginPaidCraft(generator); });
}

void CraftingViewController::BeginPaidCraft(int generatorID) {
  if (Slots().HasRoom(generatorID)) OpenBuilder(generatorID);
}

void CraftingViewController::OpenBuilder(int generator) {
  camera->SecondViewButtonPressed();
  navBar->object().SetActive(false);
  craftingBuildView->Open(generator);
}

// --- Running jobs ---

void CraftingViewController::ViewInProgressCraftForSlot(CraftingSlot& slot) {
  camera->ThirdViewButtonPressed();
  activeGrid->SortCards(slot.container.fusion->JobCopies());
}

Routine CraftingViewController::Cancel(Fusion job) {
  if (!co_await CraftingConfirmPopup::AskToCancel(job)) co_return;
  if (!job.IsReady(world().clock.UtcNow())) {
    const LoadingView loading;
    const auto cancel = co_await Send<CancelFusionRequest>(job.fusionId);
    if (cancel->succeeded) {
      PushNotificationHandler::CancelNotification(std::to_string(job.fusionId));
      Slots().Empty(job.fusionId);
    }
  }
  LoadCraftingFusionData();
}

Routine CraftingViewController::Claim(Fusion job) {
  const LoadingView loading;
  const auto claim = co_await Send<ClaimFusionRequest>(job.fusionId);
  if (!claim->succeeded) {
    UpdateOwnership({});  // perhaps only the answer was lost
    LoadCraftingFusionData();
    co_return;
  }
  Slots().Empty(job.fusionId);
  co_await claim->cardsUpdated;
  PushNotificationHandler::CancelNotification(std::to_string(job.fusionId));
  std::vector<std::string> ingredients;
  for (const int id : job.JobCopies())
    if (const CardModel card = DatabaseManager::GetCardModel(id)) ingredients.push_back(card->code);
  CraftedCard::Reveal(claim->answer, ingredients);
}
