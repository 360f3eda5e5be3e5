#include "ui/widgets/PageCarousel.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Templates.h"

namespace {
Registered<PageCarousel> registered;
}

void PageCarousel::Bind(Binder& bind) {
  bind("scroller", scroller)("indexMarkerContainer", indexMarkerContainer).Value("turnEvery", turnEvery);
  bind.Value("thereAndBack", thereAndBack);
}

void PageCarousel::Awake() {
  scroller->snapped.Add(this, &PageCarousel::MarkPage);
  scroller->dragBegan.Add(this, [this] {
    turning.Cancel();
    dragStart = scroller->ListPosition();
  });
  scroller->dragEnded.Add(this, [this] {
    TurnPage();
    TurnByItself();
  });
}

void PageCarousel::Show(int pageCount) {
  indexMarkerContainer->DestroyChildren();
  indexMarkersList.clear();
  scroller->ClearAll();
  for (int i = 0; i < pageCount; ++i)
    indexMarkersList.push_back(Templates::Create("Parts/PageDot", *indexMarkerContainer).Get<Image>());
  indexMarkerContainer->SetActive(pageCount > 1);
  MarkPage(0);
  scroller->ReloadData();
  if (object().ActiveInHierarchy()) TurnByItself();
}

void PageCarousel::MarkPage(int page) {
  currentPage = page;
  for (int i = 0; i < static_cast<int>(indexMarkersList.size()); ++i)
    indexMarkersList[i]->SetSprite(i == page ? "Game/CircleMask" : "Filtering/sortMenuCircle");
}

// On to the next page, or back to the one before.
void PageCarousel::TurnPage() {
  const float moved = scroller->ListPosition() - dragStart;
  if (moved == 0) return;
  forward = moved > 0 || !thereAndBack;
  auto& snap = scroller->snap;
  snap.watchOffset = snap.jumpToOffset = snap.cellCenterOffset = moved > 0 ? 1 : 0;
  scroller->SnapNow();
}

void PageCarousel::NextPage() {
  const int count = static_cast<int>(indexMarkersList.size());
  if (thereAndBack && currentPage == (forward ? count - 1 : 0)) forward = !forward;
  MarkPage((currentPage + (forward ? 1 : count - 1)) % count);
  scroller->JumpToDataIndex(currentPage, {.seconds = 0.5});
}

void PageCarousel::TurnByItself() {
  turning.Cancel();
  if (turnEvery > 0 && indexMarkersList.size() > 1) turning = Every(turnEvery, [this] { NextPage(); });
}
