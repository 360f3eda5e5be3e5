#pragma once
#include <set>

#include "cards/lists/CardCollectionViewController.h"
#include "social/friends/RWFriend.h"
#include "trading/builder/TradeCellView.h"

class AvatarHelper;
class Button;
class GenericNavBarController;
class Text;
class TradeBalanceMeter;

// Puts an offer together: first the cards to get out of the other player's, then those to give for them. The
// summary shows it, and sends it.
class TradeBuildingScene : public CardCollectionViewController {
 public:
  enum TradeBuildingState { Requesting, Offering };

  // Over the present screen. `answered`: the received offer that this one takes the place of.
  static void Open(const RWFriend& other, const TradeCards& get, const TradeCards& give,
                   const std::shared_ptr<const RWListing>& answered = {});

  // --- For the cells ---
  TradeBuildingState Step() const { return tradeBuildState; }
  std::string OtherName() const;
  CardSummaryObject TheirCopies(int cmid) const;
  int Chosen(int cmid) const;  // on the side that is put together now
  bool IsFull() const { return !std::ranges::count(Side(), 0); }
  void AddCard(int cmid, const Rect& from);  // where it is on the screen
  void RemoveCard(int cmid);
  bool IsReleased(int cmid) const { return releasedCards.contains(cmid); }
  void Release(int cmid);

  std::unique_ptr<CardListPipeline> CreatePipeline() override;
  void Setup() override;
  void TabBarButtonPressed(int tab) override;
  void ShowEmptyState() override;
  bool CanFilterBy(Criteria kind) const override {  // all are owned by one of the two
    return kind != Criteria::OWNED && CardCollectionViewController::CanFilterBy(kind);
  }
  void CardsShown() override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  RWFriend other;
  std::shared_ptr<const RWListing> answered;
  CardManager::OtherPlayersCards usersOwnedCardModels;
  bool loaded = false;
  TradeBuildingState tradeBuildState = Requesting;
  double enteredAt = 0;  // game time
  TradeCellView::Slots getTradeCards{}, giveTradeCards{};
  std::set<int> releasedCards;  // protected ones that may be given this time

  Ref<TradeCellView> tradeView;
  Ref<TradeBalanceMeter> balanceMeter;
  Ref<Button> nextButton;
  Ref<Text> sideLabel, stepLabel, descriptionLabel, nextLabel, tradeCostLabel;
  Ref<Object> getBackground, giveBackground;
  Ref<GenericNavBarController> navBar;
  Ref<AvatarHelper> avatar;

  const TradeCellView::Slots& Side() const {
    return tradeBuildState == Requesting ? getTradeCards : giveTradeCards;
  }
  Routine LoadTheirCards();
  void TakeOutLockedCards();
  bool IsTheirOffer() const;  // an answer in which nothing has changed
  void Enter(TradeBuildingState step);
  void ShowStep();
  void SlotsChanged(bool animated);
  void ShowBalance();
  void NextButtonPressed();
  void BottomBarBackButtonPressed();
  void CloseScene();
};
