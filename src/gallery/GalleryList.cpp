#include "gallery/GalleryList.h"

#include "engine/ui/ComponentTypes.h"

namespace {
Registered<GalleryRow> row;
Registered<GalleryList> registered;
}  // namespace

void GalleryRow::Bind(Binder& bind) { bind("label", label); }

void GalleryRow::Show(int number) { label->SetText(fmt::format("Card {} of 10000", number)); }

void GalleryList::Start() { object().Get<ListView>()->SetSource(*this); }

CellView* GalleryList::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<GalleryRow>("Gallery/GalleryRow");
  cell.Show(dataIndex + 1);
  return &cell;
}
