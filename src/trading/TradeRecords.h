#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Records.h"

// What one side of an offer is worth.
struct TradeIndexSide {
  float value = 0;
  std::vector<std::string> code, name;  // of its cards
  template <class V>
  void Members(V&& v) {
    v("value", value);
    v("code", code);
    v("name", name);
  }
};

// How fair an offer is to the player.
struct TradeIndex {
  int64_t zone = 3;     // from 0, where the player gets far more, to 6, where the player gives far more
  std::string text;     // in one line
  std::string message;  // a warning...
  std::string image;    // ...and its picture; with both it also comes before an offer is accepted

  TradeIndexSide offer, request;
  std::string action, balanceImage;
  float value = 0, total = 0;
  bool lowTotal = false, balanceShow = false;

  bool IsOneSided() const { return zone <= 0 || zone >= 6; }
  template <class V>
  void Members(V&& v) {
    v("zone", zone);
    v("text", text);
    v("message", message);
    v("image", image);
    v("offer", offer);
    v("request", request);
    v("action", action);
    v("balanceImage", balanceImage);
    v("value", value);
    v("total", total);
    v("lowTotal", lowTotal);
    v("balanceShow", balanceShow);
  }
};

// Words that an answer may carry.
struct TQTradeMessage {
  int id = 0;  // 0: none
  std::string type;
  std::string message;
  std::string link;
  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("type", type);
    v("message", message);
    v("link", link);
  }
};

struct ListedCardModelIds {
  std::string cmid;
  int count = 0;
  template <class V>
  void Members(V&& v) {
    v("cmid", cmid);
    v("count", count);
  }
};

// Cards of an offer, one entry for each copy.
using TradeCards = std::vector<int>;

// An offer of one player to another, open or ended.
struct RWListing {
  static constexpr size_t mostCards = 4;       // on each side
  static constexpr int64_t timeToEnd = 2'000;  // milliseconds, in which the backend notices that it is over

  std::string listingId, uuid;
  std::string custId, nickname;        // who made it
  std::string recCustId, recNickname;  // to whom
  std::vector<ListedCardModelIds> listedCardModelIds;
  std::vector<std::string> requestedCardModelIds;
  int64_t endTime = 0;  // epoch milliseconds
  bool completed = false, timedOut = false, successful = false, rejected = false;
  bool countered = false;  // answered with another offer
  std::string winner, winningBid;
  bool direct = false, cp = false;
  int numberOfBids = 0;
  OrderedMap<std::string, std::string> tradeCost;
  std::optional<TQTradeMessage> message;
  std::optional<TradeIndex> tradeIndex;

  bool IsMine() const;
  const std::string& OtherId() const { return IsMine() ? recCustId : custId; }
  std::string OtherName() const;
  // As the player sees it, whoever made the offer.
  TradeCards Gets() const { return IsMine() ? Requested() : Listed(); }
  TradeCards Gives() const { return IsMine() ? Listed() : Requested(); }
  const char* Outcome() const;  // a localisation key

  template <class V>
  void Members(V&& v) {
    v("listingId", listingId);
    v("uuid", uuid);
    v("custId", custId);
    v("nickname", nickname);
    v("recCustId", recCustId);
    v("recNickname", recNickname);
    v("listedCardModelIds", listedCardModelIds);
    v("requestedCardModelIds", requestedCardModelIds);
    v("endTime", endTime);
    v("completed", completed);
    v("timedOut", timedOut);
    v("successful", successful);
    v("rejected", rejected);
    v("countered", countered);
    v("winner", winner);
    v("winningBid", winningBid);
    v("direct", direct);
    v("cp", cp);
    v("numberOfBids", numberOfBids);
    v("tradeCost", tradeCost);
    v("message", message);
    v("tradeIndex", tradeIndex);
  }

 private:
  TradeCards Listed() const;
  TradeCards Requested() const;
};
