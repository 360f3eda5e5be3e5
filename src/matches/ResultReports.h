#pragma once
#include <set>

#include "account/Unsent.h"
#include "battle/requests/BattleRequests.h"
#include "engine/core/Ref.h"

// The player's results on their way to the backend: Customer::Instance()->Get<ResultReports>(). Each stays on
// the device until the backend has answered, so that neither a lost connection nor a killed game costs the
// player what a match has brought. The backend pays once, however often it hears.
class ResultReports : public Referable {
 public:
  struct Told {
    std::shared_ptr<const BattleEndRequest> end;  // the last answer; null while the device is offline
    bool won = false;                             // as the backend counts it
    bool HasAnswer() const;                       // else it stays and may be sent again
  };

  explicit ResultReports(const Customer& player) : reports(player, "_unreported_matches") {}

  // Until it is sent. `body` is that of a BattleEndRequest.
  void Keep(const std::string& gameID, const Json& body) { reports.Keep(gameID, body); }
  Answer<Told> Send(const std::string& gameID, const Json& body);
  void SendKept();  // what earlier matches have left behind
  bool IsSending() const { return !travelling.empty(); }

 private:
  Unsent reports;  // by game
  std::set<std::string> travelling;

  static Routine Deliver(Ref<ResultReports> self, std::string gameID, Json body, Answer<Told> told);
};
