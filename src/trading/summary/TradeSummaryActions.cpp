// The part of TradeSummaryView that makes, accepts, refuses and takes back offers.
#include "account/AccountRequests.h"
#include "account/Currency.h"
#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "app/ShownName.h"
#include "engine/core/Tweens.h"
#include "progression/tasks/TasksManager.h"
#include "trading/TradePopups.h"
#include "trading/TradeRequests.h"
#include "trading/builder/TradeBuildingScene.h"
#include "trading/summary/TradeBalanceMeter.h"
#include "trading/summary/TradeBlockViewController.h"
#include "trading/summary/TradeSummaryView.h"
#include "ui/audio/Sounds.h"
#include "ui/overlay/LoadingView.h"
#include "ui/overlay/NotificationController.h"
#include "ui/popups/BasicPopupController.h"

namespace {
bool HasToken() {
  const Customer& player = *Customer::Instance();
  return player.tradeTokens > 0 || player.proTrader;
}

// Each day begins with new ones.
Routine LookForTokens() {
  const LoadingView loading;
  co_await Send<CurrencyRequest>(Currency::tradeTokens);
}
}  // namespace

// One thing at a time.
void TradeSummaryView::Act(Routine (TradeSummaryView::*action)()) {
  if (!acting.Running()) acting = StartRoutine((this->*action)());
}

// No trade without a verdict. When there is none after this, the player has read why.
Routine TradeSummaryView::Weigh() {
  if (balanceMeter->index) co_return;
  const LoadingView loading;
  if (!balanceMeter->weighing) balanceMeter->GetTradeBalance(offer.gets, offer.gives);
  co_await Until([&] { return !balanceMeter->weighing || loading.IsLeft(); });
}

// Answers only when it may go.
Routine TradeSummaryView::CheckOffer(Answer<bool> mayGo) {
  if (TradePopups::IsBanned() || TradePopups::IsShortOf(offer.gives, true)) co_return;
  co_await Weigh();
  if (!balanceMeter->index) co_return;
  if (balanceMeter->index->IsOneSided() &&
      !co_await TradeBlockViewController::AskToSend(*balanceMeter->index))
    co_return GoBack();
  if (!HasToken()) co_await LookForTokens();
  if (!HasToken() && !co_await TradeLimitReachedPopup::AskForToken(true)) co_return;
  co_await TradePopups::AskToGive(offer.gives, offer.gets, true, mayGo);
}

Routine TradeSummaryView::CreateTrade() {
  if (!maybeSent) {
    const Answer<bool> mayGo;
    co_await CheckOffer(mayGo);
    if (!mayGo.Ready()) co_return;
  }
  std::shared_ptr<const CreateTradeRequest> create;
  do {
    const LoadingView loading;
    create = co_await Send<CreateTradeRequest>(offer.gives, offer.gets, offer.other.custId,
                                               offer.answered ? offer.answered->uuid : "");
    if (create->succeeded && maybeSent)
      co_await Send<CurrencyRequest>();  // an earlier try may have paid its token already
  } while (create->notEnoughTradeTokenCurrency && co_await TradeLimitReachedPopup::AskForToken(true));
  maybeSent = !create->HasAnswer();
  if (create->notEnoughTradeTokenCurrency) co_return Settled(false);
  if (create->succeeded) {
    TasksManager::Report(TasksManager::SEND_TRADE);
    BasicPopupController::Tell(Localised::Of("Offer sent"), Localised::Of("Your trade has been sent!\\nYou c",
                                                                          Customer::Instance()->tradeTokens));
    NotificationController::ShowPlayer(offer.other.custId, Localised::Of("Trade sent"),
                                       ShownName(offer.other.nickname));
    sent();
  }
  Done(create->succeeded);
}

Routine TradeSummaryView::AcceptTrade() {
  if (TradePopups::IsBanned() || TradePopups::IsShortOf(offer.gives, false)) co_return;
  co_await Weigh();
  if (!balanceMeter->index) co_return;
  if (const TradeIndex& index = *balanceMeter->index; !index.image.empty() && !index.message.empty())
    if (!co_await BasicPopupController::WarnWithPicture(index.image, Localised::Of("Is this fair?"),
                                                        index.message, "Accept"))
      co_return;
  if (!HasToken()) co_await LookForTokens();
  if (!HasToken() && !co_await TradeLimitReachedPopup::AskForToken(false)) co_return;
  const int words = co_await TradeMessagesPopup::Ask(tradeMessagesList, "ACCEPT");
  if (words < 0) co_return;
  // Last, as it releases protected cards.
  const Answer<bool> mayGo;
  co_await TradePopups::AskToGive(offer.gives, offer.gets, false, mayGo);
  if (!mayGo.Ready()) co_return;

  std::shared_ptr<const AcceptTradeRequest> accept;
  do {
    const LoadingView loading;
    accept = co_await Send<AcceptTradeRequest>(*vtListing, words);
  } while (accept->notEnoughTradeTokenCurrency && co_await TradeLimitReachedPopup::AskForToken(false));
  if (accept->succeeded) {
    TasksManager::Report(TasksManager::ACCEPT_TRADE);
    threeButtonRow->SetActive(false);
    countdown = {};
    Settled(true);
    co_await SwapCards();
    co_return GoBack();
  }
  Done(false);
}

// The cards of both sides change places, past each other.
Routine TradeSummaryView::SwapCards() {
  constexpr double time = 0.6;
  constexpr float bend = 260, between = 16;
  Object* const rows[] = {&*getCards, &*giveCards};
  struct Flight {
    Object& card;
    Vec2 from, to, bend;
  };
  std::vector<Flight> flights;
  getTitle->SetText(usernameLabel->GetText());
  giveTitle->SetText(Localised::Of("Yours now"));
  const auto place = [](const Object& cell) { return cell.Find("container")->rect.Position().Flat(); };
  for (const int side : {0, 1}) {
    const auto &own = rows[side]->Children(), &others = rows[1 - side]->Children();
    if (own.empty() || others.empty()) continue;
    // They lie as many as they are, around the same middle.
    const Vec2 middle = (place(*others.front()) + place(*others.back())) * 0.5f;
    for (size_t i = 0; i < own.size(); ++i) {
      const float aside = static_cast<float>(i) - static_cast<float>(own.size() - 1) / 2;
      flights.push_back({*own[i]->Find("container"),
                         place(*own[i]),
                         middle + Vec2{aside * (own[i]->rect.Size().x + between), 0},
                         {side ? bend : -bend, 0}});
      for (const char* count : {"youOwnLabel", "theyOwnLabel"}) own[i]->Find(count)->SetActive(false);
    }
  }
  for (const auto& [card, from, to, aside] : flights) {
    card.SetParent(*content);  // above both trays
    TweenValue(card, 0.0f, 1.0f, time, [&card, from, to, aside](float part) {
      card.rect.SetPosition(from + (to - from) * part + aside * (4 * part * (1 - part)));
    }).Ease(Easing::InOutCubic);
  }
  Sounds::Play("Swish");
  co_await Seconds(time);
  Sounds::Play("Reward");
  co_await Seconds(0.8);
}

Routine TradeSummaryView::RejectTrade() {
  if (TradePopups::IsBanned()) co_return;
  const int words = co_await TradeMessagesPopup::Ask(tradeMessagesList, "REJECT");
  if (words < 0) co_return;
  const LoadingView loading;
  const auto reject = co_await Send<RejectTradeRequest>(vtListing->listingId, words);
  Done(reject->succeeded);
}

Routine TradeSummaryView::DeleteCreatedTrade() {
  const LoadingView loading;
  const auto remove = co_await Send<RemoveTradeRequest>(vtListing->listingId);
  Done(remove->succeeded);
}

void TradeSummaryView::Settled(bool succeeded) {
  CustomerManager::Instance()->UpdateCustomerCurrency();
  changed(succeeded);
}

void TradeSummaryView::Done(bool succeeded) {
  Settled(succeeded);
  if (succeeded) return GoBack();
  // Perhaps the offer has ended meanwhile, or only the answer was lost.
  if (!maybeSent) UpdateOwnership({});
  if (vtListing) {
    StartRoutine(Load(vtListing->listingId));
  } else if (!maybeSent) {
    refused();
    GoBack();
  }
}

void TradeSummaryView::CounterTrade() {
  if (TradePopups::IsBanned()) return;
  if (vtListing)
    TradeBuildingScene::Open(offer.other, offer.gets, offer.gives, std::make_shared<RWListing>(*vtListing));
  GoBack();
}
