#include "collection/viewer/ZoomedController.h"

#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "app/SceneVariableManager.h"
#include "cards/ownership/CardSummaryManager.h"
#include "cards/ownership/OwnershipRequests.h"
#include "collection/viewer/FusionIngredientsModal.h"
#include "collection/viewer/ViewerSettings.h"
#include "collection/viewer/ZoomedCardCell.h"
#include "crafting/ingredients/FusionMenuController.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "matches/modes/UnlockLeaguePopupController.h"
#include "services/Services.h"
#include "social/sharing/ShareViewController.h"
#include "trading/TradePopups.h"
#include "trading/UnlockTradingPopupController.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<ZoomedController> registered;
constexpr const char* tradeScene = "TradesSelectFriendScene";
}  // namespace

void ZoomedController::Bind(Binder& bind) {
  bind("scroller", scroller)("leftButton", leftButton)("rightButton", rightButton);
  bind("favouriteButton", favouriteButton)("protectButton", protectButton)("shareButton", shareButton);
  bind("fuseButton", fuseButton)("tradeButton", tradeButton)("tradeButtonLabel", tradeButtonLabel);
  bind("loadingSpinner", loadingSpinner)("settings", settings);
  bind.Action("MoveLeft", &ZoomedController::MoveLeft);
  bind.Action("MoveRight", &ZoomedController::MoveRight);
  bind.Action("FavouriteButtonPressed", &ZoomedController::FavouriteButtonPressed);
  bind.Action("ProtectTogglePressed", &ZoomedController::ProtectTogglePressed);
  bind.Action("ShareButtonPressed", &ZoomedController::ShareButtonPressed);
  bind.Action("TradeCurrentCardModel", &ZoomedController::TradeCurrentCardModel);
  bind.Action("ShowFusionView", &ZoomedController::ShowFusionView);
  bind.Action("SettingsPressed", &ZoomedController::SettingsPressed);
}

void ZoomedController::Awake() {
  openedFromFusion = world().Find<FusionMenuController>();
  openedFromPack = world().scenes.Active() == "OpenPack";
  scroller->SetSource(*this);
  scroller->listScrolled.Add(this, &ZoomedController::Scrolled);
  scroller->dragEnded.Add(this, &ZoomedController::SnapToNeighbour);
  scroller->cellViewVisibilityChanged.Add(this, [](CellView& page) {
    if (page.active) dynamic_cast<ZoomedCardCell&>(page).LoadCardModel();
  });
  tradeButton->refused.Add(
      this, [] { UnlockTradingPopupController::Open(&UnlockLeaguePopupController::OpenLeagues); });
  const auto refresh = [this] {
    scroller->RefreshActiveCellViews();
    UpdateUIForIndex();
  };
  settings->changed.Add(this, refresh);
  if (const auto owned = CardSummaryManager::Instance()) owned->changed.Add(this, refresh);
  // Trading may be unlocked from here.
  CustomerManager::Instance()->CustomerUpdatedDelegate.Add(this, &ZoomedController::UpdateUIForIndex);
}

// --- Pages ---

void ZoomedController::SetCardModelsWithStartingCardModel(CardList cards, const CardModel& first) {
  if (!std::ranges::count(cards, first)) cards = {first};  // it has left the list under the finger
  cardModels = std::move(cards);
  currentIndex = static_cast<int>(std::ranges::find(cardModels, first) - cardModels.begin());
  scroller->ReloadData();
  scroller->JumpToDataIndex(currentIndex);
  UpdateUIForIndex();
}

CardModel ZoomedController::CurrentCard() const {
  return cardModels.empty() ? nullptr : cardModels[static_cast<size_t>(currentIndex)];
}

int ZoomedController::GetNumberOfCells(ListView&) { return static_cast<int>(cardModels.size()); }

float ZoomedController::GetCellViewSize(ListView& list, int) { return list.object().rect.Width(); }

CellView* ZoomedController::GetCellView(ListView& list, int dataIndex, int) {
  auto& page = list.TakeCell<ZoomedCardCell>("Collection/ZoomedCardCell");
  page.SetCardModel(cardModels[static_cast<size_t>(dataIndex)]);
  return &page;
}

void ZoomedController::GoTo(int index) {
  if (index < 0 || index >= GetNumberOfCells(*scroller) || scroller->IsDragged()) return;
  currentIndex = index;
  scroller->JumpToDataIndex(index, {.seconds = 0.2, .easing = Easing::InOutQuad});
  UpdateUIForIndex();
}

void ZoomedController::Scrolled(float position) {
  if (position != currentScrollPosition) scrollingForward = position > currentScrollPosition;
  currentScrollPosition = position;
}

// However far the finger went, it leads to the next card in its direction.
void ZoomedController::SnapToNeighbour() {
  const float pages = currentScrollPosition / scroller->object().rect.Width();
  const float page = scrollingForward ? std::ceil(pages) : std::floor(pages);
  GoTo(std::clamp(static_cast<int>(page), 0, GetNumberOfCells(*scroller) - 1));
}

// --- What can be done with the card ---

void ZoomedController::UpdateUIForIndex() {
  const CardModel card = CurrentCard();
  const Customer* customer = Customer::Instance();
  const auto manager = CardSummaryManager::Instance();
  if (!card || !customer || !manager) return;
  const bool owned = manager->IsCardOwned(card->id);
  leftButton->object().SetActive(currentIndex > 0);
  rightButton->object().SetActive(currentIndex + 1 < GetNumberOfCells(*scroller));
  favouriteButton->object().SetActive(owned);
  favouriteButton->SetOnQuietly(std::ranges::count(customer->favouriteCmids, card->id) > 0);
  protectButton->object().SetActive(owned);
  protectButton->SetOnQuietly(manager->IsCardProtected(card->id));
  shareButton->object().SetActive(owned && ViewerSettings::ShowShareButton());
  // Neither while packs are opened, nor a fusion from its own cards.
  fuseButton->SetActive(FusionIngredientsModal::GetFusionId(*card) && !openedFromPack && !openedFromFusion);
  ShowTradeButton(owned, manager->UnlockedCountForCardModel(card->id));
  if (openedFromPack) tradeButton->object().SetActive(false);
}

void ZoomedController::ShowTradeButton(bool owned, int unlocked) {
  tradeButton->object().SetActive(world().scenes.Exists(tradeScene) && (!owned || unlocked > 0));
  tradeButton->SetInteractable(Customer::Instance()->HasUnlockedTrading());
  tradeButtonLabel->SetText(Localised::Of(owned ? "TRADE AWAY" : "TRADE FOR"));
}

void ZoomedController::FavouriteButtonPressed() {
  Customer& customer = *Customer::Instance();
  const int card = CurrentCard()->id;
  const DataReference favourite =
      Services::Current().database.Reference(fmt::format("favourites/{}/{}", customer.custId, card));
  std::erase(customer.favouriteCmids, card);
  if (favouriteButton->IsOn()) {
    customer.favouriteCmids.push_back(card);
    favourite.Set(true);
  } else {
    favourite.Remove();
  }
  scroller->RefreshActiveCellViews();
}

void ZoomedController::ProtectTogglePressed() {
  const int card = CurrentCard()->id;
  const auto answered = [this](const auto& request) {
    loadingSpinner->SetActive(false);
    protectButton->SetInteractable(true);
    if (request->succeeded) scroller->RefreshActiveCellViews();
    UpdateUIForIndex();
  };
  protectButton->SetInteractable(false);
  loadingSpinner->SetActive(true);
  if (protectButton->IsOn()) {
    Send<ProtectAllCardRequest>(card).Then(this, answered);
  } else {
    Send<UnprotectAllCardRequest>(card).Then(this, answered);
  }
}

void ZoomedController::ShareButtonPressed() {
  ShareViewController::ShareCard(CurrentCard()->id, "single_card_collection");
}

void ZoomedController::TradeCurrentCardModel() {
  if (TradePopups::IsBanned()) return;
  const int card = CurrentCard()->id;
  auto& next = Customer::Instance()->Get<SceneVariableManager>();
  const bool owned = CardSummaryManager::Instance()->IsCardOwned(card);
  (owned ? next.CrossSceneGiveCardModels : next.CrossSceneWantCardModels) = {card};
  world().scenes.Load(tradeScene, SceneMode::Add);
  Close();
}

void ZoomedController::ShowFusionView() {
  FusionMenuController::Open(*FusionIngredientsModal::GetFusionId(*CurrentCard()));
}

void ZoomedController::SettingsPressed() { settings->SlideView(); }
