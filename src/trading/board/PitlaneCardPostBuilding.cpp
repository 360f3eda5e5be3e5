#include "trading/board/PitlaneCardPostBuilding.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "trading/board/PitlaneCardPostConfirmPopup.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/widgets/EmptyStateHelper.h"

namespace {
Registered<PitlaneCardPostBuilding> registered;
}

PitlaneCardPostBuilding& PitlaneCardPostBuilding::Open(RWPitlaneMessage::Kind kind) {
  auto& builder = CanvasOverlay::Instance()->Open<PitlaneCardPostBuilding>("Trades/PostBuilder");
  builder.kind = kind;
  return builder;
}

void PitlaneCardPostBuilding::Bind(Binder& bind) {
  CardCollectionViewController::Bind(bind);
  bind("wantBackground", wantBackground)("offerBackground", offerBackground)("cardManager", cardManager);
  bind("statusLabel", statusLabel)("cardNameLabel", cardNameLabel)("nextButton", nextButton);
  bind.Action("NextButtonPressed", &PitlaneCardPostBuilding::NextButtonPressed);
  bind.Action("SlotPressed", &PitlaneCardPostBuilding::SlotPressed);
  bind.Action("GoBack", &PitlaneCardPostBuilding::GoBack);
}

void PitlaneCardPostBuilding::Start() {
  wantBackground->SetActive(!IsOffer());
  offerBackground->SetActive(IsOffer());
  topTabBar->object().SetActive(!IsOffer());
  statusLabel->SetText(Localised::Of(IsOffer() ? "Offering" : "Looking for"));
  Choose(nullptr);
  CardCollectionViewController::Start();
}

void PitlaneCardPostBuilding::Setup() {
  CardCollectionViewController::Setup();
  allHaveNeed = IsOffer() ? AllHaveNeed::HAVE : AllHaveNeed::NEED;
}

void PitlaneCardPostBuilding::TabBarButtonPressed(int tab) {
  selectedTabIndex = tab;
  allHaveNeed = tab == 0 ? AllHaveNeed::NEED : AllHaveNeed::ALL;
  FetchCards(FetchCardStep::ALL_HAVE_NEED_CARDS);
}

void PitlaneCardPostBuilding::ShowEmptyState() {
  emptyState->ShowEmptyState(IsOffer()               ? EmptyStateEnum::TRADE_POST_NO_CARDS
                             : selectedTabIndex == 0 ? EmptyStateEnum::COLLECTION_WANT
                                                     : EmptyStateEnum::COLLECTION_ALL);
}

void PitlaneCardPostBuilding::Choose(const CardModel& card) {
  chosen = card;
  cardManager->object().SetActive(card != nullptr);
  if (card) cardManager->LoadCardModel(card);
  cardNameLabel->SetText(card ? card->name : Localised::Of("Choose a card"));
  nextButton->SetInteractable(card != nullptr);
  scroller->RefreshActiveCellViews();
}

void PitlaneCardPostBuilding::NextButtonPressed() {
  if (!asking.Running()) asking = StartRoutine(Post());
}

Routine PitlaneCardPostBuilding::Post() {
  if (!co_await PitlaneCardPostConfirmPopup::AskToPost(chosen, kind)) co_return;
  Customer::Instance()->Get<CommunityController>().Post(kind, chosen->id);
  posted();
  GoBack();
}

void PitlaneCardPostBuilding::GoBack() {
  object().SetActive(false);
  object().Destroy();
}
