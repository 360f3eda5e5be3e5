#include "gallery/showcase/ShowcaseRow.h"

#include "cards/db/DatabaseManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "gallery/showcase/ShowcaseCard.h"

namespace {
Registered<ShowcaseRow> registered;
}

void ShowcaseRow::Bind(Binder& bind) { bind.Value("cards", codes); }

void ShowcaseRow::Start() { object().Get<ListView>()->SetSource(*this); }

CellView* ShowcaseRow::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<ShowcaseCard>("Showcase/ShowcaseCard");
  cell.Show(DatabaseManager::GetCardModelWithCode(codes[dataIndex]));
  return &cell;
}
