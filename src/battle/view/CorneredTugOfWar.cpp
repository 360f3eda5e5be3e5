#include "battle/view/CorneredTugOfWar.h"

#include "engine/ui/ComponentTypes.h"

namespace {
Registered<CorneredTugOfWar> registered;
}

void CorneredTugOfWar::Bind(Binder& bind) {
  TugOfWar::Bind(bind);
  bind("playerLine", playerLine)("opponentLine", opponentLine);
  std::vector<float> path;
  bind.Value("path", path);
  for (size_t i = 0; i + 1 < path.size(); i += 2) corners.push_back({path[i], path[i + 1]});
  for (size_t i = 1; i < corners.size(); i++) length += (corners[i] - corners[i - 1]).Length();
}

CorneredTugOfWar::Place CorneredTugOfWar::PlaceAt(float pos) const {
  float left = pos * length;
  for (size_t next = 1; next < corners.size(); next++) {
    const Vec2 way = corners[next] - corners[next - 1];
    const float stretch = way.Length();
    if (left <= stretch) return {corners[next - 1] + way * (left / stretch), next};
    left -= stretch;
  }
  return {corners.back(), corners.size()};
}

void CorneredTugOfWar::MoveShield(float pos) {
  const float before = shieldHolder->rect.AnchoredPosition().x;
  TugOfWar::MoveShield(pos);
  const Place place = PlaceAt(pos);
  shieldHolder->rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  shieldHolder->rect.SetAnchoredPosition(place.point);
  if (place.point.x != before) Face(place.point.x > before ? 1 : -1);
  const auto next = corners.begin() + static_cast<std::ptrdiff_t>(place.next);
  playerLine->points.assign(corners.begin(), next);
  playerLine->points.push_back(place.point);
  opponentLine->points = {place.point};
  opponentLine->points.insert(opponentLine->points.end(), next, corners.end());
}
