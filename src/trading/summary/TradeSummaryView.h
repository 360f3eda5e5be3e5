#pragma once
#include "cards/ownership/CardManager.h"
#include "engine/core/Routine.h"
#include "engine/core/Timer.h"
#include "social/friends/RWFriend.h"
#include "trading/TradeRecords.h"
#include "ui/overlay/ListingView.h"

class AvatarHelper;
class Button;
class GenericNavBarController;
class Text;
class TradeBalanceMeter;

// One trade: an offer about to be sent, or one that was made, with all that can be done about it. It lies
// over whatever screen opened it.
class TradeSummaryView : public ListingView {
 public:
  // An offer that the builder has put together.
  struct Offer {
    RWFriend other;
    TradeCards gets, gives;
    std::shared_ptr<const RWListing> answered;  // the received offer that it takes the place of
    std::optional<TradeIndex> verdict;          // when it is known already
  };
  static TradeSummaryView& ShowOffer(const Offer& offer, const CardManager::OtherPlayersCards& theirs);
  static TradeSummaryView& Show(const std::string& listingID);

  Event<> sent;         // the offer is on its way
  Event<> refused;      // it can't be made like this
  Event<bool> changed;  // true: the player has ended the trade; false: perhaps

  void ShowOnOverlay(const std::string& listingID) override;
  void Bind(Binder& bind) override;
  void Start() override;
  void OnDestroy() override;

 private:
  Offer offer;                         // for all modes
  std::optional<RWListing> vtListing;  // one that was made already
  std::optional<CardManager::OtherPlayersCards> usersOwnedCardModels;
  std::vector<TQTradeMessage> tradeMessagesList;
  RoutineHandle acting;
  Timer countdown;
  Timer looking;           // for an answer, once there is time
  bool explained = false;  // what trades are
  bool maybeSent = false;  // the answer was lost: the backend knows better than the checks here

  Ref<GenericNavBarController> navBar;
  Ref<AvatarHelper> avatar, speaker;
  Ref<Text> getTitle, giveTitle, usernameLabel, countdownLabel, verdictLabel, descriptionLabel, unlockLabel,
      xpLabel, messageLabel, speakerLabel;
  Ref<Object> clock, getCards, giveCards, zoomView, spinner, content;
  Ref<Object> threeButtonRow, twoButtonRow, withdrawRow, unlockRow, createAccountButton, messageBubble, xpBar,
      xpFill;
  Ref<TradeBalanceMeter> balanceMeter;
  std::vector<Ref<Text>> costLabels;

  Routine Load(std::string listingID);
  void LookForAnswer();
  void SetupSummaryView();
  void SetupButtons();
  void ShowUnlocking();
  void SetCardsInSlots(const TradeCards& cards, Object& row);
  void CountDown();
  void ShowTimeLeft(int64_t endTime);
  void ShowOutcome();

  // --- What can be done ---
  void Act(Routine (TradeSummaryView::*action)());
  Routine Weigh();
  Routine CheckOffer(Answer<bool> mayGo);
  Routine CreateTrade();
  Routine AcceptTrade();
  Routine SwapCards();
  Routine RejectTrade();
  Routine DeleteCreatedTrade();
  void SendPressed() { Act(&TradeSummaryView::CreateTrade); }
  void AcceptPressed() { Act(&TradeSummaryView::AcceptTrade); }
  void RejectPressed() { Act(&TradeSummaryView::RejectTrade); }
  void WithdrawPressed() { Act(&TradeSummaryView::DeleteCreatedTrade); }
  void CounterTrade();
  void SharePressed();
  void MessagePressed();
  void GoBack();
  void Settled(bool succeeded);
  void Done(bool succeeded);
};
