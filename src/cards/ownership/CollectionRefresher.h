#pragma once
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "ui/overlay/LoadingView.h"

class Localised;

// The button that fetches the whole catalogue and all that the player owns anew.
class CollectionRefresher : public Component {
 public:
  Event<> OnRefreshCalled;
  Event<> OnCollectionRefreshed;

  void BeginRefreshCardSummary() { StartRoutine(RefreshCardSummary()); }
  Routine RefreshCardSummary();

  void Bind(Binder& bind) override;
  void OnDisable() override { Rest(); }  // the routine has ended with the showing

 private:
  // Whatever a layout lacks is left out.
  Ref<Object> refreshCollectionSpinner;
  Ref<Localised> refreshCollectionText;
  Ref<Button> refreshCollectionButton;
  std::optional<LoadingView> UIBlockButton;  // keeps touches from everything else, and offers a way back

  void Show(const char* label, bool refreshing);
  void Rest();
};
