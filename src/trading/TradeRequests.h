#pragma once
#include "cards/ownership/CardManager.h"
#include "cards/ownership/OwnershipRequests.h"
#include "trading/TradeRecords.h"

// What the backend is asked about trades.

// Answers to offers, and offers themselves. A refusal is explained here.
class TradeRequest : public OwnershipRequest<Json> {
 public:
  bool notEnoughTradeTokenCurrency = false;  // the caller offers a way to one

 protected:
  // `event` goes to whoever counts for adverts, `outcome` to the game's own analytics.
  TradeRequest(WebRequest request, const char* event, const char* outcome, TradeCards given = {},
               bool creating = false);
  void Succeeded() override;
  void HandleRequestError(const WebRequest& request) override;

 private:
  const char *const event, *const outcome;
  const TradeCards given;
  const bool creating;
};

struct CreateTradeRequest : TradeRequest {
  // `uuid`: of the offer that this one answers, or empty.
  CreateTradeRequest(const TradeCards& offered, const TradeCards& requested, const std::string& customerId,
                     const std::string& uuid);
};

struct AcceptTradeRequest : TradeRequest {
  AcceptTradeRequest(const RWListing& listing, int messageId);
};

struct RejectTradeRequest : TradeRequest {
  RejectTradeRequest(const std::string& listingId, int messageId)
      : TradeRequest(
            WebRequest::Post("trades/listings/direct/{}/reject", listingId).Body({{"messageId", messageId}}),
            "reject", "rejected") {}
};

// Takes back an offer of one's own.
struct RemoveTradeRequest : TradeRequest {
  explicit RemoveTradeRequest(const std::string& listingId)
      : TradeRequest(WebRequest::Delete("trades/listings/{}", listingId), "reject", "deleted") {}
};

struct Offers {
  std::vector<RWListing> offers, completed;
  template <class V>
  void Members(V&& v) {
    v("offers", offers);
    v("completed", completed);
  }
};
struct GetOffersRequest : BackendRequest<Offers> {
  // "offersMade", "offersReceived" or "completedOffers".
  explicit GetOffersRequest(const std::string& which)
      : BackendRequest(WebRequest::Get("trades/user/me/{}", which)) {}
  void Succeeded() override;
};

struct GetListingInfoRequest : BackendRequest<RWListing> {
  explicit GetListingInfoRequest(const std::string& listingID)
      : BackendRequest(WebRequest::Get("trades/listings/{}", listingID)) {}
};

// Which cards another player owns.
struct GetOwnedCardsRequest : BackendRequest<CardManager::OtherPlayersCards> {
  explicit GetOwnedCardsRequest(const std::string& custId)
      : BackendRequest(WebRequest::Get("cards/summary/{}", custId)) {}
};

struct TradeIndexRequest : BackendRequest<TradeIndex> {
  TradeIndexRequest(const TradeCards& offered, const TradeCards& requested);
};

struct TradeMessagesRequest : BackendRequest<std::vector<TQTradeMessage>> {
  TradeMessagesRequest() : BackendRequest(WebRequest::Get("trades/listings/direct/messages")) {}
};
