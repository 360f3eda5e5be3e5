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
      .Optional("refreshCollectionButton", refreshCollectionButton)
      .Optional("UIBlockButton", UIBlockButton);
  bind.Action("BeginRefreshCardSummary", &CollectionRefresher::BeginRefreshCardSummary);
}

Routine CollectionRefresher::RefreshCardSummary() {
  OnRefreshCalled();
  if (UIBlockButton) UIBlockButton->SetActive(true);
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
  if (co_await refreshed) {
    Show("Refresh Complete!", false);
    if (UIBlockButton) UIBlockButton->SetActive(false);
    co_await Seconds(1);
  }
  Rest();
  OnCollectionRefreshed();
}

void CollectionRefresher::Rest() {
  Show("Refresh Collection", false);
  if (UIBlockButton) UIBlockButton->SetActive(false);
  if (refreshCollectionButton) refreshCollectionButton->SetInteractable(true);
}

void CollectionRefresher::Show(const char* label, bool refreshing) {
  if (refreshCollectionText) refreshCollectionText->Show(label);
  if (refreshCollectionSpinner) refreshCollectionSpinner->SetActive(refreshing);
}
