#pragma once
#include "engine/ui/LayoutGroups.h"

// Children of their own sizes side by side, like words: what doesn't fit goes to the next line.
class FlowLayout : public LayoutGroup {
 public:
  Vec2 spacing;  // within a line, and between lines

  void Arrange(int axis) override;
  Length Wish(int axis) const override;
  void Bind(Binder& bind) override;

 private:
  struct Line {
    std::vector<Object*> children;
    Vec2 size;
  };
  std::vector<Line> Lines() const;
};
