#include "engine/ui/RowGlide.h"

#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ListView.h"

namespace {
float HeightOf(const CellView& row) { return row.object().Child(0).rect.WorldRect().Center().y; }
}  // namespace

RowGlide::RowGlide(const ListView& list) : list(list) {
  for (const CellView* row : list.ActiveCells())
    if (!row->key.empty()) before[row->key] = {HeightOf(*row), row->object().GetOrAdd<CanvasGroup>().opacity};
}

RowGlide::~RowGlide() {
  if (before.empty()) return;  // the list has just opened
  for (const CellView* row : list.ActiveCells()) {
    if (row->key.empty()) continue;
    Object &whole = row->object(), &body = whole.Child(0);
    auto& group = whole.GetOrAdd<CanvasGroup>();
    KillTweens(body);
    KillTweens(group);
    body.rect.SetAnchoredPosition({});
    const Look end{HeightOf(*row), 0};
    const auto known = before.find(row->key);
    const Look& from = known == before.end() ? end : known->second;
    const float way = from.height - end.height;
    group.opacity = from.opacity;
    if (std::abs(way) < 1 && from.opacity == 1) continue;
    constexpr double seconds = 0.3;
    body.rect.SetAnchoredPosition({0, way});
    TweenTo(group, Property::Opacity, 1, seconds);
    TweenTo(body, Property::AnchoredY, 0, seconds).Ease(Easing::OutCubic).OnUpdate([&whole] {
      whole.CountAsNew();  // no finger means it before it stands still
    });
  }
}
