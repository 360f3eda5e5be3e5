#include "cards/ownership/CollectionRefresher.h"

#include "app/LocalisationManager.h"
#include "cards/db/DatabaseUpdater.h"
#include "cards/ownership/CardSummaryManager.h"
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

  // Shared, for the answers may come after this screen has gone.
  const auto done = std::make_shared<bool>(false);
  const auto finish = [done](bool) { *done = true; };
  DatabaseUpdater().FetchCardModels(
      [finish](bool) {
        const auto cards = CardSummaryManager::Instance();
        if (!cards) return finish(false);
        cards->RefreshCardSummary(finish);
      },
      true);
  co_await Until([done] { return *done; });

  Show("Refresh Complete!", false);
  if (UIBlockButton) UIBlockButton->SetActive(false);
  co_await Seconds(1);
  Rest();
  OnCollectionRefreshed();
}

void CollectionRefresher::Rest() {
  Show("Refresh Collection", false);
  if (UIBlockButton) UIBlockButton->SetActive(false);
  if (refreshCollectionButton) refreshCollectionButton->SetInteractable(true);
}

void CollectionRefresher::Show(const char* label, bool refreshing) {
  if (refreshCollectionText)
    refreshCollectionText->SetText(LocalisationManager::GetLocalisedText(std::string("LK_") + label, label));
  if (refreshCollectionSpinner) refreshCollectionSpinner->SetActive(refreshing);
}
