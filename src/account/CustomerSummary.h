#pragma once
#include <string>

// What a player sees of another.
struct CustomerSummary {
  std::string custId;
  std::string nickname;
  bool iFollow = false;         // the signed-in player follows them
  bool followsMe = false;       // they follow the signed-in player
  bool takesChallenges = true;  // the operator's own players don't
  template <class V>
  void Members(V&& v) {
    v("custId", custId);
    v("nickname", nickname);
    v("iFollow", iFollow);
    v("followsMe", followsMe);
    v("takesChallenges", takesChallenges);
  }
};
