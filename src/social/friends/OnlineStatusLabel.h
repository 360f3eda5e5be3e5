#pragma once
#include <optional>

#include "account/OnlineStatus.h"
#include "services/LiveDatabase.h"

// Says on its text whether a player is there, as long as it follows them.
class OnlineStatusLabel : public Component {
 public:
  Event<> changed;
  std::optional<OnlineStatus> status;  // empty until it is known

  void Follow(const std::string& custId);  // empty: nobody
  static DataReference PresenceOf(const std::string& custId);
  static OnlineStatus StatusIn(const DataSnapshot& presence);

 private:
  std::string player;  // followed last: the text is about them
  DataReference presence;
  DataListenerId listener = 0;
  void Show();
};
