#include "social/profiles/ProfileCardsSelectView.h"

#include "cards/lists/CardManagerRowCellView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

// Favourites have a mark.
struct ProfileCardManagerRowCellView : CardManagerRowCellView {
  Ref<Object> chosenMark;
  void Bind(Binder& bind) override {
    CardManagerRowCellView::Bind(bind);
    bind("chosenMark", chosenMark);
  }
  void SetData(const CardModel& card) override {
    CardManagerRowCellView::SetData(card);
    if (card) chosenMark->SetActive(static_cast<ProfileCardsSelectView&>(*ccvc).IsFavourite(*card));
  }
};

Registered<ProfileCardsSelectView> registered;
Registered<ProfileCardManagerRowCellView> cells;

}  // namespace

ProfileCardsSelectView& ProfileCardsSelectView::Open(const std::vector<std::string>& favourites) {
  auto& view = CanvasOverlay::Instance()->Open<ProfileCardsSelectView>("Profile/ProfileCardsSelectView");
  view.favourites = favourites;
  return view;
}

void ProfileCardsSelectView::ZoomInOnCardModel(const CardModel& card) { picked(card); }
