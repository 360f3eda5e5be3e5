#include "trading/TradeRequests.h"

#include "account/Customer.h"
#include "app/AnalyticsManager.h"
#include "app/Backend.h"
#include "cards/ownership/CardSummaryManager.h"
#include "trading/TradePopups.h"

namespace {

enum Refused { NoToken = 2, CardsLocked = 380, CardsGone = 381, Banned = 443 };

std::vector<std::string> Ids(const TradeCards& cards, const char* mark = "") {
  std::vector<std::string> ids;
  for (const int card : cards) ids.push_back(mark + std::to_string(card));
  return ids;
}

Json OfferBody(const TradeCards& offered, const TradeCards& requested, const std::string& customerId,
               const std::string& uuid) {
  Json body = {{"cards", Ids(offered, "$")}, {"requested", Ids(requested)}, {"customer", customerId}};
  if (!uuid.empty()) body["uuid"] = uuid;
  return body;
}

}  // namespace

TradeRequest::TradeRequest(WebRequest request, const char* event, const char* outcome, TradeCards given,
                           bool creating)
    : OwnershipRequest(std::move(request)),
      event(event),
      outcome(outcome),
      given(std::move(given)),
      creating(creating) {
  supressErrorMessage = true;
}

void TradeRequest::Succeeded() {
  OwnershipRequest::Succeeded();
  for (const char* name : {event, outcome})
    AnalyticsManager::SendGenericAnalyticsEvent(std::string("trade_") + name);
  AnalyticsManager::SendAttributionEvent(fmt::format("af_{}_trade", event));
  Customer* player = Customer::Instance();
  if (!player || given.empty() || player->proTrader) return;
  player->tradeTokens = std::max<int64_t>(player->tradeTokens - 1, 0);
  player->CurrencyUpdateInvoke();
}

void TradeRequest::HandleRequestError(const WebRequest&) {
  if (!HasAnswer()) return;  // shown already
  switch (error.code) {
    case Banned:
      return TradePopups::ShowBanned(0, error.custMessage);
    case NoToken:
      notEnoughTradeTokenCurrency = true;
      return;
    case CardsLocked:
      // The table on this device may be older than the refusal.
      if (!TradePopups::IsShortOf(given, creating)) ShowErrorMessage(error.code);
      return;
    case CardsGone:
      if (creating) return;  // the builder says which
      [[fallthrough]];
    default:
      ShowErrorMessage(error.code);
  }
}

void GetOffersRequest::Succeeded() { Backend::Current().Settle("trades/"); }

CreateTradeRequest::CreateTradeRequest(const TradeCards& offered, const TradeCards& requested,
                                       const std::string& customerId, const std::string& uuid)
    : TradeRequest(
          WebRequest::Post("trades/listings/direct/").Body(OfferBody(offered, requested, customerId, uuid)),
          "send", "created", offered, true) {}

AcceptTradeRequest::AcceptTradeRequest(const RWListing& listing, int messageId)
    : TradeRequest(WebRequest::Post("trades/listings/direct/{}/accept", listing.listingId)
                       .Body({{"cards", Ids(listing.Gives(), "$")}, {"messageId", messageId}}),
                   "accept", "accepted", listing.Gives()) {}

TradeIndexRequest::TradeIndexRequest(const TradeCards& offered, const TradeCards& requested)
    : BackendRequest(WebRequest::Post("trades/listings/direct/tradeIndex")
                         .Body({{"offer", Ids(offered)}, {"request", Ids(requested)}})
                         .ChangesNothing()) {}
