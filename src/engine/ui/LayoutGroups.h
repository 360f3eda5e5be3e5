#pragma once
#include <string>

#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

// Says what an object asks of the layout around it. A negative length leaves it to the object's content.
class LayoutElement : public Component {
 public:
  Vec2 minimum{-1, -1}, preferred{-1, -1};
  Vec2 grow;  // its share of what is left over; 0 takes none
  bool ignoreLayout = false;

  void Bind(Binder& bind) override;
};

struct Padding {
  float left = 0, top = 0, right = 0, bottom = 0;
  float Sum(int axis) const { return axis == 0 ? left + right : top + bottom; }
  static void Bind(Binder& bind, Padding& padding);  // "all", "sides ends" or "left top right bottom"
};

enum class ChildAlign { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };

// Places the shown children of its object. Changes of the members take effect with SetDirty.
class LayoutGroup : public Arranger, public LayoutSource {
 public:
  Padding padding;
  ChildAlign align = ChildAlign::Center;

  void SetDirty() { object().MarkLayout(); }

  void OnEnable() override { SetDirty(); }
  void OnDisable() override { SetDirty(); }
  void OnChildrenChanged() override { SetDirty(); }
  void Bind(Binder& bind) override;

 protected:
  std::vector<Object*> Children() const;
  // From the left or from the top, whatever the child's anchors were.
  static void Put(Object& child, int axis, float start, float length);
  float Space(int axis) const;      // inside the padding
  float AlignPart(int axis) const;  // 0 left or top, 1 right or bottom
  float FirstPadding(int axis) const { return axis == 0 ? padding.left : padding.top; }
};

// Children one after another. Across the line they fill the group, unless they name a size of their own.
class LineLayout : public LayoutGroup {
 public:
  float spacing = 0;
  bool reversed = false;
  bool controlSize = true;  // false: children keep the sizes they have
  bool expand = false;      // what is left over goes to all children alike

  void Arrange(int axis) override;
  Length Wish(int axis) const override;
  void Bind(Binder& bind) override;

 protected:
  explicit LineLayout(int along) : along(along) {}

 private:
  void ArrangeAlong();
  void ArrangeAcross();
  int along;
};

class RowLayout : public LineLayout {
 public:
  RowLayout() : LineLayout(0) {}
};
class ColumnLayout : public LineLayout {
 public:
  ColumnLayout() : LineLayout(1) {}
};

// Children in cells of one size, row after row.
class GridLayout : public LayoutGroup {
 public:
  Vec2 cellSize{100, 100}, spacing;
  int columns = 0;  // 0: as many as fit
  bool reversed = false;
  bool expand = false;  // cells grow, in proportion, until they fill the width

  void Arrange(int axis) override;
  Length Wish(int axis) const override;
  void Bind(Binder& bind) override;

 private:
  int Columns() const;
  Vec2 Cell() const;
};
