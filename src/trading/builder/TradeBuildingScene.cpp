#include "trading/builder/TradeBuildingScene.h"

#include "account/Customer.h"
#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "app/SceneVariableManager.h"
#include "app/ShownName.h"
#include "cards/lists/ChoosingCardCell.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SceneChange.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Theme.h"
#include "social/avatars/AvatarHelper.h"
#include "trading/TradePopups.h"
#include "trading/TradeRequests.h"
#include "trading/summary/TradeBalanceMeter.h"
#include "trading/summary/TradeSummaryView.h"
#include "ui/navigation/GenericNavBarController.h"
#include "ui/widgets/EmptyStateHelper.h"
#include "ui/widgets/SearchContainerController.h"

namespace {

Registered<TradeBuildingScene> registered;
constexpr const char* sceneName = "TradeBuildingScene";

// The other player's cards, or the player's own; and of both only those that the receiving side lacks.
struct TradeCardsPipeline : CardListPipeline {
  CardManager::OtherPlayersCards theirs;
  bool requesting = true, onlyNeeded = true;

  void ManualFilterOut() override {
    std::erase_if(lists.filteredCardModels, [this](const CardModel& card) {
      const bool isTheirs = theirs.contains(card->id), isMine = owned->IsCardOwned(card->id);
      return !(requesting ? isTheirs : isMine) || (onlyNeeded && isTheirs && isMine);
    });
  }
  void ApplySortCondition() override {
    if (!requesting) return CardListPipeline::ApplySortCondition();
    const auto sort =
        ascending ? CardManager::SortOtherPlayerCardsBy : CardManager::SortOtherPlayerCardByDescending;
    lists.searchCardModels = sort(lists.searchCardModels, currentSortingCondition, theirs, language);
  }
};

TradeCards Chosen(const TradeCellView::Slots& slots) {
  TradeCards cards;
  std::ranges::copy_if(slots, std::back_inserter(cards), [](int card) { return card != 0; });
  return cards;
}

void PutInto(TradeCellView::Slots& slots, const TradeCards& cards) {
  std::copy_n(cards.begin(), std::min(cards.size(), slots.size()), slots.begin());
}

// Those of which there are fewer free copies.
TradeCards TakeOut(TradeCellView::Slots& slots, const std::function<int(int)>& freeCopies) {
  TradeCards taken;
  for (int& card : slots)
    if (card != 0 && std::ranges::count(slots, card) > freeCopies(card))
      taken.push_back(std::exchange(card, 0));
  return taken;
}

}  // namespace

void TradeBuildingScene::Open(const RWFriend& other, const TradeCards& get, const TradeCards& give,
                              const std::shared_ptr<const RWListing>& answered) {
  SceneVariableManager& next = Customer::Instance()->Get<SceneVariableManager>();
  next.crossSceneFriend = std::make_shared<RWFriend>(other);
  next.CrossSceneTradeLisiting = answered;
  next.CrossSceneWantCardModels = get;
  next.CrossSceneGiveCardModels = give;
  World::Current().scenes.Load(sceneName, SceneMode::Add);
}

void TradeBuildingScene::Bind(Binder& bind) {
  CardCollectionViewController::Bind(bind);
  bind("tradeView", tradeView)("balanceMeter", balanceMeter)("nextButton", nextButton);
  bind("sideLabel", sideLabel)("stepLabel", stepLabel)("descriptionLabel", descriptionLabel);
  bind("nextLabel", nextLabel)("getBackground", getBackground)("giveBackground", giveBackground);
  bind("navBar", navBar)("avatar", avatar)("tradeCostLabel", tradeCostLabel);
  bind.Action("NextButtonPressed", &TradeBuildingScene::NextButtonPressed);
  bind.Action("BottomBarBackButtonPressed", &TradeBuildingScene::BottomBarBackButtonPressed);
  bind.Action("CloseScene", &TradeBuildingScene::CloseScene);
}

void TradeBuildingScene::Start() {
  SceneVariableManager& before = Customer::Instance()->Get<SceneVariableManager>();
  if (const auto friendBefore = std::exchange(before.crossSceneFriend, nullptr)) other = *friendBefore;
  answered = std::exchange(before.CrossSceneTradeLisiting, nullptr);
  PutInto(getTradeCards, std::exchange(before.CrossSceneWantCardModels, {}));
  PutInto(giveTradeCards, std::exchange(before.CrossSceneGiveCardModels, {}));
  // A card that the player chose elsewhere needs no second release.
  if (!answered) releasedCards.insert(giveTradeCards.begin(), giveTradeCards.end());
  tradeView->zoomView = zoomView;
  tradeView->pressed.Add(this, [this](int slot) {
    (tradeBuildState == Requesting ? getTradeCards : giveTradeCards)[static_cast<size_t>(slot)] = 0;
    SlotsChanged(true);
  });
  balanceMeter->weighed.Add(this, &TradeBuildingScene::ShowBalance);
  scroller->listScrolled.Add(this, [this](float position) {
    if (position >= 5) ChoosingCardCell::ClosePopupsIn(*scroller);
  });
  navBar->titleLabel->SetText(OtherName());
  const bool isFree = Customer::Instance()->proTrader;
  tradeCostLabel->SetText(isFree ? "0" : "1");
  if (isFree) tradeCostLabel->color = Theme::Get().ColorOf("accent");
  CardCollectionViewController::Start();
}

std::string TradeBuildingScene::OtherName() const { return ShownName(other.nickname); }

// --- Steps ---

void TradeBuildingScene::Setup() {
  loaded = false;
  ShowStep();
  waitingGameObject->SetActive(true);
  StartRoutine(LoadTheirCards());
}

Routine TradeBuildingScene::LoadTheirCards() {
  if (answered) {
    const auto offer = co_await Send<GetListingInfoRequest>(answered->listingId);
    if (!offer->succeeded) co_return CloseScene();    // they have read why
    if (offer->answer.completed) answered = nullptr;  // this is an offer of its own now
  }
  const auto request = co_await Send<GetOwnedCardsRequest>(other.custId);
  if (!request->succeeded) co_return CloseScene();
  usersOwnedCardModels.clear();
  for (const auto& [card, copies] : request->answer)
    if (copies.c > 0) usersOwnedCardModels.insert_or_assign(card, copies);
  // What they offer comes free with this answer.
  for (const int card : answered ? answered->Gets() : TradeCards{})
    if (const auto copies = usersOwnedCardModels.find(card);
        copies != usersOwnedCardModels.end() && copies->second.l > 0)
      --copies->second.l;
  loaded = true;
  TakeOutLockedCards();
  Enter(tradeBuildState);
}

// They came from a post, from the card viewer or from an offer, which know nothing of locks.
void TradeBuildingScene::TakeOutLockedCards() {
  const auto mine = [](int card) { return CardSummaryManager::Instance()->UnlockedCountForCardModel(card); };
  const auto theirs = [this](int card) { return TheirCopies(card).Free(); };
  TradePopups::TellLocked(TakeOut(giveTradeCards, mine));
  TradePopups::TellLocked(TakeOut(getTradeCards, theirs), OtherName());
}

// A card that lies in the offer may be gone. The summary checks for itself.
void TradeBuildingScene::CardsShown() {
  if (!loaded || world().Find<TradeSummaryView>()) return;
  const auto before = giveTradeCards;
  TakeOutLockedCards();
  if (giveTradeCards != before) SlotsChanged(true);
}

void TradeBuildingScene::Enter(TradeBuildingState step) {
  tradeBuildState = step;
  enteredAt = world().clock.time;
  world().Get<SceneChange>().Begin();
  ClearFilters();
  otherUserCards.reset();
  if (step == Requesting) otherUserCards = usersOwnedCardModels;
  searchContainer->Clear();
  ShowStep();
  allHaveNeed = AllHaveNeed::ALL;  // the list below knows better
  StartLoadingData();
}

void TradeBuildingScene::ShowStep() {
  const bool requesting = tradeBuildState == Requesting;
  topTabBar->SetButtonTexts({requesting ? "CARDS YOU NEED" : "CARDS THEY NEED", "All cards"});
  sideLabel->SetText(Localised::Of(requesting ? "Get (Max 4)" : "Give (Max 4)"));
  stepLabel->SetText(Localised::Of("{0} of {1}", requesting ? 1 : 2, 3));
  nextLabel->SetText(Localised::Of(requesting ? "Choose what you give" : "Check the offer"));
  getBackground->SetActive(requesting);
  giveBackground->SetActive(!requesting);
  avatar->LoadAvatarForUser(requesting ? other.custId : Customer::Instance()->custId);
  searchContainer->searchBar->SetPlaceholder(requesting ? Localised::Of("Search [Name]'s cards", OtherName())
                                                        : Localised::Of("Search your cards"));
  SlotsChanged(false);
}

void TradeBuildingScene::NextButtonPressed() {
  if (!world().Get<SceneChange>().Noticed(enteredAt)) return;  // who taps twice doesn't mean the next step
  if (tradeBuildState == Requesting) return Enter(Offering);
  const auto before = giveTradeCards;
  CardsShown();  // one may have gone while the summary was open
  if (giveTradeCards != before) return;
  AnalyticsManager::SendGenericAnalyticsEvent("trade_assembled");
  auto& summary = TradeSummaryView::ShowOffer(
      {other, ::Chosen(getTradeCards), ::Chosen(giveTradeCards), answered, balanceMeter->index},
      usersOwnedCardModels);
  summary.sent.Add(this, [this] {
    loaded = false;  // these cards are on their way
    CloseScene();
  });
  summary.refused.Add(this, [this] {
    tradeBuildState = Requesting;  // the other player may have fewer cards by now
    Setup();
  });
}

void TradeBuildingScene::BottomBarBackButtonPressed() {
  if (!world().Get<SceneChange>().Noticed(enteredAt)) return;  // nor to leave
  tradeBuildState == Offering ? Enter(Requesting) : CloseScene();
}

void TradeBuildingScene::CloseScene() { navBar->BackButtonPressed(); }

// --- The list ---

std::unique_ptr<CardListPipeline> TradeBuildingScene::CreatePipeline() {
  auto cards = std::make_unique<TradeCardsPipeline>();
  cards->theirs = usersOwnedCardModels;
  cards->requesting = tradeBuildState == Requesting;
  cards->onlyNeeded = selectedTabIndex == 0;
  return cards;
}

void TradeBuildingScene::TabBarButtonPressed(int tab) {
  selectedTabIndex = tab;
  if (loaded) FetchCards(FetchCardStep::FILTERED_CARDS);
}

void TradeBuildingScene::ShowEmptyState() {
  const bool requesting = tradeBuildState == Requesting, all = selectedTabIndex == 1;
  const EmptyStateEnum state = requesting ? all ? EmptyStateEnum::TRADE_OTHER_PLAYER_CARDS_ALL
                                                : EmptyStateEnum::TRADE_OTHER_PLAYER_CARDS_NEED
                               : all      ? EmptyStateEnum::TRADE_YOUR_CARDS_ALL
                                          : EmptyStateEnum::TRADE_YOUR_CARDS_NEED;
  const char* header = requesting
                           ? all ? "[Name] has no cards to trade with" : "[Name] has no cards that you need"
                           : "You have no cards that [Name] needs";
  if (!requesting && all) return emptyState->ShowEmptyState(state);
  emptyState->ShowEmptyState(state, Localised::Of(header, OtherName()));
  if (!all) emptyState->OfferWayOn("All cards", [this] { topTabBar->ButtonTwoPressed(); });
}

// --- Choosing ---

CardSummaryObject TradeBuildingScene::TheirCopies(int cmid) const {
  const CardSummaryObject* copies = usersOwnedCardModels.Find(cmid);
  return copies ? *copies : CardSummaryObject{};
}

int TradeBuildingScene::Chosen(int cmid) const { return static_cast<int>(std::ranges::count(Side(), cmid)); }

void TradeBuildingScene::AddCard(int cmid, const Rect& from) {
  auto& side = tradeBuildState == Requesting ? getTradeCards : giveTradeCards;
  const auto place = std::ranges::find(side, 0);
  if (place == side.end()) return;
  *place = cmid;
  SlotsChanged(true);
  tradeView->FlyIn(static_cast<size_t>(place - side.begin()), from);
}

void TradeBuildingScene::RemoveCard(int cmid) {
  auto& side = tradeBuildState == Requesting ? getTradeCards : giveTradeCards;
  const auto last = std::find(side.rbegin(), side.rend(), cmid);
  if (last == side.rend()) return;
  *last = 0;
  SlotsChanged(true);
}

void TradeBuildingScene::Release(int cmid) {
  releasedCards.insert(cmid);
  scroller->RefreshActiveCellViews();
}

void TradeBuildingScene::SlotsChanged(bool animated) {
  tradeView->Show(Side(), animated);
  nextButton->SetInteractable(loaded && !::Chosen(Side()).empty() &&
                              !(tradeBuildState == Offering && IsTheirOffer()));
  scroller->RefreshActiveCellViews();
  balanceMeter->GetTradeBalance(::Chosen(getTradeCards), ::Chosen(giveTradeCards));
}

void TradeBuildingScene::ShowBalance() {
  descriptionLabel->SetText(IsTheirOffer()                     ? Localised::Of("Nothing has changed yet")
                            : ::Chosen(getTradeCards).empty()  ? Localised::Of("What would you like?")
                            : ::Chosen(giveTradeCards).empty() ? Localised::Of("Offer something for it")
                                                               : balanceMeter->Verdict());
}

bool TradeBuildingScene::IsTheirOffer() const {
  const auto same = [](const TradeCellView::Slots& slots, const TradeCards& cards) {
    return std::ranges::is_permutation(::Chosen(slots), cards);
  };
  return answered && same(getTradeCards, answered->Gets()) && same(giveTradeCards, answered->Gives());
}
