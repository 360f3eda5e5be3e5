#pragma once
#include <string>

#include "engine/data/Records.h"

// What the operator tells a player: something that another one did.
struct RWAlert {
  enum Type {
    TradeOffered = 8,
    TradeAccepted = 9,
    TradeRejected = 10,
    TradeCountered = 11,
    FriendRequest = 12,
    FriendAccepted = 13,
    ReferralUsed = 14,
    TaskProgress = 15,  // never listed
  };

  int id = 0;  // the key of its node
  int type = 0;
  int64_t date = 0;       // epoch milliseconds
  std::string nickname;   // the other player; empty for a guest
  std::string custId;     // their customer id
  std::string listingId;  // of the trade, if it is about one
  bool read = false;      // the player has seen it
  // Kept as they come; nothing shows them.
  std::string lastMsg, fkey, bidId;
  int status = 0, count = 0, threshold = 0;
  std::string task_progress;  // for TaskProgress: a list of `UpdatedTask` as JSON text

  bool IsOffer() const { return type == TradeOffered || type == TradeCountered; }
  bool IsAboutTrade() const { return type >= TradeOffered && type <= TradeCountered; }

  template <class V>
  void Members(V&& v) {
    v("type", type);
    v("date", date);
    v("nickname", nickname);
    v("cid", custId);
    v("lid", listingId);
    v("read", read);
    v("lastMsg", lastMsg);
    v("fkey", fkey);
    v("bid", bidId);
    v("status", status);
    v("count", count);
    v("threshold", threshold);
    v("task_progress_update", task_progress);
  }
};
