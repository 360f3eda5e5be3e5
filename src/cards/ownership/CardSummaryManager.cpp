#include "cards/ownership/CardSummaryManager.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "app/Backend.h"
#include "app/InBackground.h"
#include "cards/db/DatabaseUpdater.h"
#include "cards/ownership/CardCacheFile.h"
#include "services/Services.h"

namespace {

// What changed among the player's cards since the last time.
struct GetCardSummaryRequest : BackendRequest<Json> {
  explicit GetCardSummaryRequest(CardSummaryManager& manager)
      : BackendRequest(WebRequest::Get("cards/summary/modifiedAfter/{}", manager.modifiedTimestamp)),
        manager(manager) {}
  void Succeeded() override {
    if (!manager) return;  // the player has signed out, and perhaps in again
    const int64_t known = manager->modifiedTimestamp;
    manager->ReadAnswer(answer);
    if (manager->modifiedTimestamp != known) manager->changed();
    Backend::Current().Settle("album/card/");
  }
  const Ref<CardSummaryManager> manager;
};

}  // namespace

CardSummaryManager* CardSummaryManager::Instance() {
  Customer* customer = Customer::Instance();
  if (!customer) return nullptr;
  auto& manager = customer->Get<CardSummaryManager>();
  const AppStaticData& app = AppStaticData::Get();
  manager.ownsAllCards = app.environment == "staging" && app.ownAllCards;
  return &manager;
}

CardSummaryManager::CardSummaryManager(Customer& customer) : customer(customer) {
  World::Current().quitting.Add(this, [this] { ClearCardSummary(); });
  customer.possessionsChanged.Add(this, [this] { Send<InBackground<GetCardSummaryRequest>>(*this); });
}

CardCacheFile CardSummaryManager::File() const {
  return {Services::Current().data, customer.custId, customer.firebaseUID};
}

void CardSummaryManager::GetCardSummary(Done done) {
  if (auto cached = File().Read()) {
    cardSummary = std::move(cached->cards);
    modifiedTimestamp = cached->watermark;
  }
  UpdateCardSummary([done = std::move(done)](bool) {
    AppStaticData& app = AppStaticData::Get();
    if (app.environment == "staging")
      app.ownAllCards = Services::Current().preferences.GetInt("own_all_cards") == 1;
    if (done) done(true);
  });
}

void CardSummaryManager::UpdateCardSummary(Done updated) {
  Send<GetCardSummaryRequest>(*this).Then(DatabaseManager::Instance(),
                                          [updated = std::move(updated)](const auto& request) {
                                            if (updated) updated(request->succeeded);
                                          });
}

void CardSummaryManager::RefreshCardSummary(Done updated) {
  modifiedTimestamp = 0;
  UpdateCardSummary(std::move(updated));
}

void CardSummaryManager::UpdateCardSummaryAndCardModels(Done updated) {
  DatabaseUpdater().FetchCardModels(
      [manager = Ref(*this), updated = std::move(updated)](bool) {
        if (manager) return manager->UpdateCardSummary(updated);
        if (updated) updated(false);
      },
      false);
}

void CardSummaryManager::ClearCardSummary() {
  if (!cardSummary.empty()) File().Write({modifiedTimestamp, cardSummary});
  cardSummary.clear();
  modifiedTimestamp = 0;
}

void CardSummaryManager::SetCardOwnedIfNotAlready(int cmid) {
  if (CardsOwnedForCardModel(cmid) > 0) return;
  RWCardSummary& card = cardSummary[cmid];
  card.cmid = cmid;
  card.count = 1;
  card.received = World::Current().clock.UtcNow();
}

void CardSummaryManager::ReadAnswer(const Json& answer) {
  if (!answer.is_object()) throw DataError("expected an object");
  if (const Json* cards = FindMember(answer, "cards")) {
    for (const auto& [id, row] : cards->items()) {
      RWCardSummary card = RWCardSummary::FromArray(FromJson<int>(Json(id)), row);
      RWCardSummary& known = cardSummary[card.cmid];
      // Of two answers under way at once, the older may arrive last.
      if (card.lastModified >= known.lastModified) known = std::move(card);
    }
  }
  modifiedTimestamp = std::max(modifiedTimestamp, ValueOr(answer, "maxTimestamp", modifiedTimestamp));
}
