#include "battle/view/TableArea.h"

#include "engine/ui/ComponentTypes.h"

namespace {
Registered<TableArea> registered;
}

void TableArea::TakeRoom(float height) {
  freed = height;
  OnRectChanged();
}

void TableArea::OnRectChanged() {
  constexpr float table = 1138, around = 782, largest = 1.1f;  // heights; what the width allows
  object().rect.SetScale(std::clamp((object().rect.Height() + freed - around) / table, 1.0f, largest));
}
