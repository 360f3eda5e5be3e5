#include "ui/lists/RowGlide.h"

#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"

namespace {
constexpr double seconds = 0.3;
float HeightOf(const Object& body) { return body.rect.WorldRect().Center().y; }
}  // namespace

RowGlide::RowGlide(const ListView& list, Key key) : list(list), key(std::move(key)) {
  for (const CellView* row : list.ActiveCells())
    before[this->key(static_cast<size_t>(row->dataIndex))] = HeightOf(row->object().Child(0));
}

RowGlide::~RowGlide() {
  if (before.empty()) return;  // the list has just opened
  for (const CellView* row : list.ActiveCells()) {
    Object& body = row->object().Child(0);
    auto& group = body.GetOrAdd<CanvasGroup>();
    KillTweens(body);
    KillTweens(group);
    body.rect.SetAnchoredPosition({});
    group.opacity = 1;
    if (const auto known = before.find(key(static_cast<size_t>(row->dataIndex))); known != before.end()) {
      const float way = known->second - HeightOf(body);
      if (std::abs(way) < 1) continue;
      body.rect.SetAnchoredPosition({0, way});
      TweenTo(body, Property::AnchoredY, 0, seconds).Ease(Easing::OutCubic);
    } else {
      group.opacity = 0;
      TweenTo(group, Property::Opacity, 1, seconds);
    }
  }
}
