#include "collection/decks/DeckSceneController.h"

#include "account/Customer.h"
#include "account/CustomerManager.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "battle/engine/records/GameStaticData.h"
#include "cards/db/CatalogueRequests.h"
#include "cards/decks/DeckCardSlotsViewController.h"
#include "cards/decks/DeckName.h"
#include "cards/ownership/CardSummaryManager.h"
#include "collection/decks/CardReplaceRemovePopup.h"
#include "collection/decks/DeckBuildingCollectionView.h"
#include "collection/decks/DeckBuildingTutorialController.h"
#include "collection/decks/DeckCell.h"
#include "collection/decks/DeckOptionsPopup.h"
#include "collection/decks/EnergyCurve.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/PracticeBattle.h"
#include "matches/events/EventEnd.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/BasicPopupController.h"

namespace {
Registered<DeckSceneController> registered;
}

void DeckSceneController::Bind(Binder& bind) {
  bind("scroller", scroller)("deckCardSlotsView", deckCardSlotsView)("energyCurve", energyCurve);
  bind("selectedDeckView", selectedDeckView)("playButtons", playButtons)("emptyState", emptyState)(
      "loadingSpinner", loadingSpinner);
  bind.Optional("editButtonLockIcon", editButtonLockIcon).Optional("cogLockIcon", cogLockIcon);
  bind("tryAgain", tryAgain)("deckNameLabel", deckNameLabel)("countLabel", countLabel);
  bind("playButton", playButton)("practiceButton", practiceButton)("tutorial", tutorial);
  bind.Action("LoadDecks", std::function([this](Object&) { LoadDecks(); }));
  bind.Action("EditDeckButtonPressed", &DeckSceneController::EditDeckButtonPressed);
  bind.Action("DeckOptionsButtonPressed", &DeckSceneController::DeckOptionsButtonPressed);
  bind.Action("GoButtonPressed", std::function([this](Object&) { GoButtonPressed(false); }));
  bind.Action("PracticeButtonPressed", std::function([this](Object&) { GoButtonPressed(true); }));
}

void DeckSceneController::Start() {
  Send<NonConOwnedRequest>();
  if (world().scenes.Count() > 1) config = GameStaticData::gameConfig;  // it came from there
  practiceButton->object().SetActive(config && config->gameType == GameStaticData::GameType::LEAGUE);
  scroller->SetSource(*this);
  scroller->cellViewVisibilityChanged.Add(this, [](CellView& cell) {
    auto* deck = dynamic_cast<DeckCell*>(&cell);
    if (deck && cell.active) deck->LoadDeckImage();
  });
  deckCardSlotsView->slotPressed.Add(this, [this](int slot) {
    const CardList cards = selectedDeck->DeckCardModels();
    if (static_cast<size_t>(slot) < cards.size() && cards[static_cast<size_t>(slot)])
      CardReplaceRemovePopup::Open(cards[static_cast<size_t>(slot)]);
  });
  const auto refresh = [this] {
    if (dataLoaded) ShowSelectedDeck();
  };
  if (const auto owned = CardSummaryManager::Instance()) owned->changed.Add(this, refresh);
  Customer::Instance()->currencyUpdated.Add(this, refresh);  // deck slots are a currency
  // They tell what an incomplete deck needs.
  for (const auto& button : {playButton, practiceButton})
    button->refused.Add(this, [this] { GoButtonPressed(false); });
  LoadDecks();
  if (config && config->gameType == GameStaticData::GameType::EVENT)
    WhenEventIsOver(*this, [this] {
      config.reset();  // the decks stay, and what is being built
      if (dataLoaded) ShowSelectedDeck();
      CanvasOverlay::ShowErrorMessage(Localised::Of("The event is over."));
    });
  if (config) return;  // nothing changes under who is about to play
  // The player's other device builds decks, too.
  DeckFirebaseManager::Node().On(DataEvent::Value, this, [this](const DataSnapshot& now) {
    if (dataLoaded && !deckBuilder && now.error.empty()) LoadDecks();
  });
}

// A new player's first deck is made at home, and on a slow line it comes after the list.
void DeckSceneController::Update() {
  const Customer* player = Customer::Instance();
  if (dataLoaded && decksList.empty() && player && player->deck && !player->deck->name.empty())
    KeepDeck(RWDeck(*player->deck));
}

int DeckSceneController::DeckSlotMax() const {
  const Customer* player = Customer::Instance();
  return AppStaticData::Get().deckSlotMax() + (player ? static_cast<int>(player->deckSlotsCount) : 0);
}

// --- The list ---

void DeckSceneController::LoadDecks(std::function<void()> done) {
  loadingSpinner->SetActive(!dataLoaded);
  tryAgain->SetActive(false);
  DeckFirebaseManager::FetchFirebaseDecks(
      [self = Ref(this), done = std::move(done)](const LoadedDecks& loaded) {
        if (!self) return;
        self->loadingSpinner->SetActive(false);
        self->tryAgain->SetActive(loaded.failed && !self->dataLoaded);
        if (loaded.failed) return;
        self->ShowDecks(loaded);
        if (done) done();
      });
}

void DeckSceneController::ShowDecks(const LoadedDecks& loaded) {
  dataLoaded = true;
  decksList = loaded.decks;
  std::erase_if(decksList, [](const RWDeck& deck) { return deck.name.empty(); });
  selectedDeck = loaded.selectedDeck;
  if (selectedDeck && selectedDeck->name.empty()) selectedDeck.reset();
  if (!selectedDeck && !decksList.empty()) selectedDeck = decksList.front();
  OrderDecksList(decksList);
  ShowSelectedDeck();
  if (OffersNewDeck()) ResumeBuilding();
}

void DeckSceneController::OrderDecksList(std::vector<RWDeck>& decks) {
  if (decks.empty()) return;
  // In the order given, a copy comes after the deck whose time it shares.
  const auto last = std::ranges::max_element(decks, {}, &RWDeck::lastPlayed);
  std::rotate(decks.begin(), last, last + 1);
  std::ranges::stable_sort(decks.begin() + 1, decks.end(), std::greater(), &RWDeck::CreatedAt);
}

void DeckSceneController::UpdateViewWithDeck(const RWDeck& deck) {
  selectedDeck = deck;
  if (Customer* player = Customer::Instance()) {
    player->SetSelectedDeckKey(deck.key);
    player->deck = deck;
  }
  ShowSelectedDeck();
}

void DeckSceneController::Sort(void (DeckSlots::*order)()) {
  if (deckBuilder) return deckBuilder->Sort(order);
  DeckSlots slots;
  slots.Load(selectedDeck->cards);
  (slots.*order)();
  selectedDeck->cards = slots.Ids();
  ShowSelectedDeck();
}

void DeckSceneController::ShowSelectedDeck() {
  countLabel->SetText(fmt::format("{}/{}", decksList.size(), DeckSlotMax()));
  for (const Ref<Object>& icon : {editButtonLockIcon, cogLockIcon})
    if (icon) icon->SetActive(tutorial->CheckDeckBuildingLocked());
  selectedDeckView->SetActive(selectedDeck.has_value());
  playButtons->SetActive(config && selectedDeck);  // from home one only looks at them
  emptyState->SetActive(!selectedDeck);
  scroller->ReloadData(true);
  if (!selectedDeck) return;
  DeckSlots slots;
  slots.Load(selectedDeck->cards);
  deckCardSlotsView->UpdateViewWithDeck(slots);
  energyCurve->Show(slots.Cards());
  deckNameLabel->SetText(DeckName::Of(*selectedDeck));
  const bool complete = selectedDeck->DeckIsComplete();
  playButton->SetInteractable(complete);
  practiceButton->SetInteractable(complete);
}

int DeckSceneController::GetNumberOfCells(ListView&) {
  return dataLoaded ? static_cast<int>(decksList.size()) + OffersNewDeck() : 0;
}

float DeckSceneController::GetCellViewSize(ListView& list, int) {
  return list.object().rect.Height() * 0.72f;
}

CellView* DeckSceneController::GetCellView(ListView& list, int dataIndex, int) {
  const int position = dataIndex - OffersNewDeck();
  if (position < 0) {
    auto& cell = list.TakeCell<NewDeckCell>("DeckBuilding/NewDeckCell");
    cell.SetData(Localised::Of(HasRoom() ? "NEW DECK" : "Max Decks"), tutorial->CheckDeckBuildingLocked(),
                 HasRoom(), [this] { NewDeckButtonPressed(); });
    return &cell;
  }
  const RWDeck& deck = decksList[static_cast<size_t>(position)];
  constexpr int64_t aDay = 86'400'000;
  auto& cell = list.TakeCell<DeckCell>("DeckBuilding/DeckCell");
  const DeckBanners banners{.selected = selectedDeck && selectedDeck->key == deck.key,
                            .incomplete = !deck.DeckIsComplete(),
                            .lastPlayed = position == 0 && deck.lastPlayed > 0,
                            .fresh = deck.CreatedAt() * 1000 > world().clock.UtcNow() - aDay};
  // It may be deleted while a finger holds it, and the selected one be sorted.
  cell.SetData(deck, banners, [this, key = deck.key] {
    const auto pressed = std::ranges::find(decksList, key, &RWDeck::key);
    if (pressed != decksList.end() && key != selectedDeck->key) UpdateViewWithDeck(*pressed);
  });
  return &cell;
}

// --- Playing ---

void DeckSceneController::GoButtonPressed(bool isPracticeGame) {
  if (!selectedDeck) return;
  if (!selectedDeck->DeckIsComplete()) {
    if (config && config->gameType == GameStaticData::GameType::FRIEND) {  // who won't wait for a builder
      BasicPopupController::Tell(Localised::Of("INCOMPLETE"),
                                 Localised::Of("This deck doesn't have enough ca"));
      return;
    }
    BasicPopupController::Ask(Localised::Of("INCOMPLETE"),
                              Localised::Of("This deck needs more cards before it can play."), "Edit deck")
        .Then(this, [this](bool yes) {
          if (yes) EditDeckButtonPressed();
        });
    return;
  }
  Customer::Instance()->deck = selectedDeck;
  CustomerManager::Instance()->SetOnlineStatus(OnlineStatus::Busy);
  DeckFirebaseManager::UpdateLastPlayedForDeck(selectedDeck->key);
  if (isPracticeGame) return PracticeBattle::Begin();
  GameStaticData::gameConfig = config;
  world().scenes.Load("GameSearchScene");
}
