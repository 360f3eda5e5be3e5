#include "ui/lists/LoadedList.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<LoadedList> registered;
}

void LoadedList::Bind(Binder& bind) {
  bind("scroller", scroller)("emptyState", emptyState)("spinner", spinner);
}

void LoadedList::Reload() {
  constexpr double atOnce = 0.25;  // an answer within so many seconds doesn't let it flash
  if (state == State::Failed) state = State::Waiting;
  ShowRows();
  ask();
  After(atOnce, [this, number = asked] {
    if (number <= answered || !IsEmpty()) return;
    state = State::Waiting;  // there may be something by now
    ShowRows();
  });
}

void LoadedList::ReloadBehind(const LoadingView& loading) {
  covered = loading;
  answered = asked;
  Reload();
}

bool LoadedList::IsEmpty() const { return source->GetNumberOfCells(*scroller) <= whenEmpty.headings; }

void LoadedList::Answered(bool succeeded) {
  covered.reset();
  if (succeeded) state = State::Loaded;
  if (!succeeded && state == State::Waiting) state = State::Failed;
  ShowRows();
}

void LoadedList::ShowRows() {
  scroller->ReloadData(true);
  const bool empty = IsEmpty();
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
