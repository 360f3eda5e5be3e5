#pragma once
#include "battle/view/TugOfWar.h"
#include "engine/ui/Line.h"

// A tug-of-war whose path has corners: <Object components="CorneredTugOfWar" path="-300 0 0 0 0 80 300 80">.
// It is filled by a line up to the shield, and the referee looks where it walks.
class CorneredTugOfWar : public TugOfWar {
 public:
  void Bind(Binder& bind) override;

 protected:
  void MoveShield(float pos) override;

 private:
  std::vector<Vec2> corners;  // from the middle of the object
  float length = 0;
  Ref<Line> playerLine, opponentLine;

  struct Place {
    Vec2 point;
    size_t next;  // corner
  };
  Place PlaceAt(float pos) const;
};
