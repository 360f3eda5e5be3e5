#include "onboarding/InitialPack.h"

#include "account/AccountRequests.h"
#include "account/Currency.h"
#include "account/Customer.h"
#include "cards/decks/DeckFirebaseManager.h"
#include "cards/views/CardPreloader.h"
#include "store/packs/OpenPackData.h"

namespace {

std::vector<int> DeckOf(const std::vector<OpenPackCardModel>& rows) {
  std::vector<int> cards;
  for (const OpenPackCardModel& row : rows)
    if (!row.cmid.empty() && static_cast<int>(cards.size()) < RWDeck::DeckSize())
      cards.push_back(std::atoi(row.cmid.c_str()));
  return cards;
}

}  // namespace

Routine InitialPack::Open(std::string id, LoadingView loading, std::vector<OpenPackCardModel>& rows) {
  const auto opened = co_await Send<OpenPackRequest>(id);
  if (!opened->succeeded || !(co_await Send<CurrencyRequest>())->succeeded) co_return;
  const Answer<LoadedDecks> decks;
  DeckFirebaseManager::FetchFirebaseDecks(decks);
  co_await loading.For(decks);
  const bool hasNone = decks.Ready() && !decks.Value().failed && decks.Value().decks.empty();
  if (hasNone) DeckFirebaseManager::SetInitialDeck(DeckOf(opened->answer));
  rows = opened->answer;
}

// A player had no experience before. Amounts are among the balances by now, and are taken off again until the
// screen has asked for them anew.
void InitialPack::Show(const std::string& model, const std::vector<OpenPackCardModel>& rows,
                       const std::function<bool(const std::string& code)>& isKnown,
                       std::function<void()> then) {
  int64_t experience = 0;
  std::vector<OpenPackCardModel> reveal;
  for (const OpenPackCardModel& row : rows) {
    const CardModel card =
        row.cmid.empty() ? nullptr : DatabaseManager::GetCardModel(std::atoi(row.cmid.c_str()));
    if (card && isKnown(card->code)) {
      experience += row.xp;
      continue;
    }
    const Currency* currency = Currency::Find(row.curid);
    if (currency && currency->balance)
      Customer::Instance()->*currency->balance -= std::atoll(row.qty.c_str());
    reveal.push_back(row);
    CardPreloader::PreloadCard(card);
  }
  OpenPackData::ShowStarterPack(model, std::move(reveal), experience, std::move(then));
}
