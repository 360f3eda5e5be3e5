#include "battle/view/CellAlignment.h"

#include "engine/core/Object.h"

void AlignCells(ListView& scroller, ListSource& source, CellAlignment alignment) {
  const int count = source.GetNumberOfCells(scroller);
  float content = scroller.Spacing() * static_cast<float>(std::max(count - 1, 0));
  for (int i = 0; i < count; i++) content += source.GetCellViewSize(scroller, i);
  const float room = std::max(std::floor(scroller.object().rect.Height() - content), 0.0f);
  const float above = alignment == CellAlignment::TOP      ? 0
                      : alignment == CellAlignment::BOTTOM ? room
                                                           : std::floor(room / 2);
  scroller.SetPadding(above, alignment == CellAlignment::CENTER ? above : room - above);
}
