#include "matches/ResultReports.h"

#include "account/CustomerManager.h"
#include "app/InBackground.h"
#include "services/Services.h"

namespace {

bool IsContradiction(const BattleEndRequest& end) {
  return end.error.code == BattleEndRequest::youLost || end.error.code == BattleEndRequest::youWon;
}

}  // namespace

bool ResultReports::Told::HasAnswer() const { return end && end->HasAnswer() && !IsContradiction(*end); }

Answer<ResultReports::Told> ResultReports::Send(const std::string& gameID, const Json& body) {
  const Answer<Told> told;
  reports.Keep(gameID, body);
  travelling.insert(gameID);
  CustomerManager::Instance()->StartRoutine(Deliver(this, gameID, body, told));
  return told;
}

void ResultReports::SendKept() {
  const auto waiting = reports.All();
  for (const auto& [gameID, body] : waiting) {
    if (travelling.contains(gameID)) continue;
    Send(gameID, body).Then(CustomerManager::Instance(), [](const Told& told) {
      if (!told.HasAnswer()) return;
      CustomerManager::Instance()->UpdateCustomerCurrency();
      if (const auto channel = told.end->answer.channel)  // its match counts only now
        ::Send<InBackground<MultiplayerSummaryRequest>>(static_cast<RatingChannel>(*channel));
    });
  }
}

Routine ResultReports::Deliver(Ref<ResultReports> self, std::string gameID, Json body, Answer<Told> answer) {
  constexpr int mostSends = 4;
  Told told{.won = ValueOr(body, "won", false)};
  // Ends with the sign-out: the next player has no part in this match.
  for (int sends = 1; self && sends <= mostSends && Services::Current().network->Reachable(); sends++) {
    told.end = co_await ::Send<BattleEndRequest>(gameID, body);
    if (!IsContradiction(*told.end)) break;
    told.won = told.end->error.code == BattleEndRequest::youWon;
    body["won"] = told.won;
    body["conceded"] = body["opponentConceded"] = body["opponentDisconnected"] = false;
    co_await Seconds(sends);
  }
  if (self) {
    self->travelling.erase(gameID);
    if (told.HasAnswer()) self->reports.Forget(gameID);
  }
  answer(told);
}
