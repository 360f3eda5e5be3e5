#include "trading/board/PitlaneCardCellView.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<PitlaneCardCellView> registered;
}

void PitlaneCardCellView::Awake() {
  for (const auto& cell : tradeRowCellViews)
    cell->pressed.Add(this, [this](const RWPitlaneMessage& post) { pressed(post); });
}

void PitlaneCardCellView::SetMessageData(const std::vector<RWPitlaneMessage>& posts) {
  for (size_t i = 0; i < tradeRowCellViews.size(); ++i) {
    tradeRowCellViews[i]->object().SetActive(i < posts.size());
    if (i < posts.size()) tradeRowCellViews[i]->SetData(posts[i]);
  }
}
