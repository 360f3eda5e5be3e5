#pragma once
#include <cstdint>
#include <string>

#include "account/OnlineStatus.h"

// A player's public profile: the node "cust_profiles/<customer id>".
struct CustProfile {
  std::string avatar;
  std::string nickname;       // if it was given or changed since profiles tell it
  std::string activeGame;     // the match that the account is in
  std::string photonVersion;  // two players can battle only with equal values
  int friendVersion = 0;
  OnlineStatus onlineV2 = OnlineStatus::Offline;
  float botDifficulty = 0;

  int level = 0;
  std::string rank;
  int64_t xp = 0, xpThreshold = 0;
  int64_t xpp = 0;  // progress towards the next level in percent

  bool changed_email = false;  // a change of the e-mail address waits to be verified
  bool enterReferralCodeEnabled = false;
  int64_t enterReferralCodeTimestamp = 0;  // when that window ends, in epoch seconds; 0: never set

  template <class V>
  void Members(V&& v) {
    v("avatar", avatar);
    v("nickname", nickname);
    v("activeGame", activeGame);
    v("photonVersion", photonVersion);
    v("friendVersion", friendVersion);
    v("onlineV2", onlineV2);
    v("botDifficulty", botDifficulty);
    v("level", level);
    v("rank", rank);
    v("xp", xp);
    v("xpThreshold", xpThreshold);
    v("xpp", xpp);
    v("changed_email", changed_email);
    v("enter_referral_code_enabled_status", enterReferralCodeEnabled);
    v("enter_referral_code_timestamp", enterReferralCodeTimestamp);
  }
};
