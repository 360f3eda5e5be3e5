#pragma once
#include <string>

#include "engine/data/Records.h"

// Another player whom the signed-in one follows, or who follows them.
struct RWFriend {
  bool blocked = false;
  bool mutual = false;     // both: they are friends
  bool direction = false;  // a request that is open: the other player sent it
  std::string nickname;
  std::string custId;
  std::string avatarUrl;
  std::string rank;
  int64_t xp = 0;
  int numberOfTrades = 0;
  double lastLogin = 0;            // epoch milliseconds
  int cupsCount = 0;               // the rating in leagues
  bool isSuggestedFriend = false;  // found by a search or a post
  bool isBlocked = false;          // the player wants to hear nothing of them
  std::string note;                // in place of the rank; a localisation key
  int64_t notedAt = 0;             // when, if that is told, too; epoch milliseconds

  std::string Standing() const;  // rank and experience

  template <class V>
  void Members(V&& v) {
    v("blocked", blocked);
    v("mutual", mutual);
    v("direction", direction);
    v("nickname", nickname);
    v("follower", custId);
    v("avatarUrl", avatarUrl);
    v("rank", rank);
    v("xp", xp);
    v("noOfTrades", numberOfTrades);
    v("lastLogin", lastLogin);
    v.Setter("ratingElo", [this](const Json& byChannel) { cupsCount = ValueOr(byChannel, "100", 0); });
  }
};

// A player found by name.
struct FriendSuggestion {
  std::string nickname;
  int64_t custId = 0;
  int64_t xp = 0;
  std::string rank;

  template <class V>
  void Members(V&& v) {
    v("nickname", nickname);
    v("custId", custId);
    v("xp", xp);
    v("rank", rank);
  }
};

// Somebody whom the player wants to hear nothing of.
struct TQBlockedUser {
  int64_t blocked = 0;  // their customer id
  std::string nickname;

  template <class V>
  void Members(V&& v) {
    v("blocked", blocked);
    v("nickname", nickname);
  }
};
