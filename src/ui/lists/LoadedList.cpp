#include "ui/lists/LoadedList.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/navigation/SceneUtilities.h"

namespace {
Registered<LoadedList> registered;
}

void LoadedList::Bind(Binder& bind) {
  bind("scroller", scroller)("emptyState", emptyState)("spinner", spinner);
  constexpr double hour = 3600;  // whoever comes back after one isn't shown who was there before
  Every(hour, [this] {
    if (state == State::Loaded && object().ActiveInHierarchy() && SceneUtilities::IsOnTop(object())) Reload();
  });
}

void LoadedList::Reload(bool changed) {
  if (changed || state == State::Loaded) outdated = asked;
  if (state == State::Failed) state = State::Waiting;
  ShowRows();
  ask();
}

void LoadedList::Answered(bool succeeded) {
  if (succeeded) state = State::Loaded;
  if (!succeeded && state == State::Waiting) state = State::Failed;
  ShowRows();
}

void LoadedList::ShowRows() {
  scroller->ReloadData(true);
  const bool empty = source->GetNumberOfCells(*scroller) <= whenEmpty.headings;
  const bool waits = state == State::Waiting || whenEmpty.waits;
  spinner->SetActive(empty && waits);
  if (!empty || waits) return emptyState->HideEmptyState();
  if (state == State::Failed) {
    emptyState->ShowEmptyState(EmptyStateEnum::NOT_LOADED);
    return emptyState->OfferWayOn("Try again", [this] { Reload(); });
  }
  if (whenEmpty.state == EmptyStateEnum::NONE) return emptyState->HideEmptyState();
  emptyState->ShowEmptyState(whenEmpty.state, whenEmpty.header);
  if (!whenEmpty.wayOn.empty()) emptyState->OfferWayOn(whenEmpty.wayOn, whenEmpty.leadsTo);
}
