#include "trading/TradeRecords.h"

#include "account/Customer.h"
#include "app/ShownName.h"
#include "engine/data/Unicode.h"

namespace {

// Others' texts: what is no card id is left out.
void Append(TradeCards& cards, const std::string& text, int copies) {
  const int id = ToNumber(text).value_or(0);
  while (id > 0 && copies-- > 0 && cards.size() < RWListing::mostCards) cards.push_back(id);
}

}  // namespace

bool RWListing::IsMine() const {
  const Customer* player = Customer::Instance();
  return player && player->custId == custId;
}

std::string RWListing::OtherName() const {
  const std::string& name = IsMine() ? recNickname : nickname;
  return ShownName(name);
}

TradeCards RWListing::Listed() const {
  TradeCards cards;
  for (const ListedCardModelIds& listed : listedCardModelIds) Append(cards, listed.cmid, listed.count);
  return cards;
}

TradeCards RWListing::Requested() const {
  TradeCards cards;
  for (const std::string& cmid : requestedCardModelIds) Append(cards, cmid, 1);
  return cards;
}

const char* RWListing::Outcome() const {
  if (timedOut) return "Expired";
  if (successful || !winner.empty()) return "Completed";
  return countered ? "Countered" : rejected ? "Rejected" : "Cancelled";
}
