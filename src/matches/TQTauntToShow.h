#pragma once
#include <cstdint>
#include <string>

// A taunt that another player has sent.
struct TQTauntToShow {
  std::string id;  // its key in the live database
  std::string nickname, custId;
  int64_t timestamp = 0;  // epoch milliseconds
  std::string tauntID;    // key of the cosmetic
  std::string type;       // "emote" and "image" are pictures, anything else is a text
  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("nickname", nickname);
    v("custId", custId);
    v("timestamp", timestamp);
    v("tauntID", tauntID);
    v("type", type);
  }
};
