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
  const auto scaleIn = [](float height) {
    constexpr float table = 1138, around = 782, largest = 1.1f;  // heights; what the width allows
    return std::clamp((height - around) / table, 1.0f, largest);
  };
  constexpr float top = 677;  // above the middle
  RectTransform& rect = object().rect;
  const float height = rect.Height(), scale = scaleIn(height + freed);
  rect.SetScale(scale);
  rect.SetAnchoredPosition({0, (scaleIn(height) - scale) * top});  // the room was left at the bottom
}
