#include "cards/ownership/CollectionRefresher.h"

#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "cards/db/DatabaseUpdater.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/core/Answer.h"
#include "engine/ui/ComponentTypes.h"

static Registered<CollectionRefresher> registered;

void CollectionRefresher::Bind(Binder& bind) {
  bind.Optional("refreshCollectionSpinner", refreshCollectionSpinner)
      .Optional("refreshCollectionText", refreshCollectionText)
      .Optional("refreshCollectionButton", refreshCollectionButton);
  bind.Action("BeginRefreshCardSummary", &CollectionRefresher::BeginRefreshCardSummary);
}

Routine CollectionRefresher::RefreshCardSummary() {
  OnRefreshCalled();
  UIBlockButton.emplace();
  if (refreshCollectionButton) refreshCollectionButton->SetInteractable(false);
  Show("Refreshing...", true);

  const Answer<bool> refreshed;
  DatabaseUpdater().FetchCardModels(
      [refreshed](bool) {
        const auto cards = CardSummaryManager::Instance();
        if (!cards) return refreshed(false);
        cards->RefreshCardSummary(refreshed);
      },
      true);
  // Also when this has gone meanwhile: the cards on show may have other texts.
  refreshed.Then(DatabaseManager::Instance(), [](bool) { LocalisationManager::Get().languageChanged(); });
  co_await UIBlockButton->For(refreshed);
  // Whoever goes back from it has the cards in the new language all the same, once there is a connection.
  if (UIBlockButton->IsLeft())
    DatabaseUpdater().FetchCardModels([](bool) { LocalisationManager::Get().languageChanged(); }, false);
  UIBlockButton.reset();
  if (refreshed.Ready() && refreshed.Value()) {
    Show("Refresh Complete!", false);
    co_await Seconds(1);
  }
  Rest();
  OnCollectionRefreshed();
}

void CollectionRefresher::Rest() {
  Show("Refresh Collection", false);
  UIBlockButton.reset();
  if (refreshCollectionButton) refreshCollectionButton->SetInteractable(true);
}

void CollectionRefresher::Show(const char* label, bool refreshing) {
  if (refreshCollectionText) refreshCollectionText->Show(label);
  if (refreshCollectionSpinner) refreshCollectionSpinner->SetActive(refreshing);
}
