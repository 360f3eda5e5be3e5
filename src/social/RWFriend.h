#pragma once
#include <string>

#include "engine/data/Records.h"

// Another player whom the signed-in one follows, or who follows them.
struct RWFriend {
  bool mutual = false;     // both: they are friends
  bool direction = false;  // a request that is open: the other player sent it
  std::string nickname;
  std::string custId;
  std::string rank;
  int64_t xp = 0;
  double lastLogin = 0;            // epoch milliseconds
  bool isSuggestedFriend = false;  // only found by a search

  template <class V>
  void Members(V&& v) {
    v("mutual", mutual);
    v("direction", direction);
    v("nickname", nickname);
    v("follower", custId);
    v("rank", rank);
    v("xp", xp);
    v("lastLogin", lastLogin);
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
