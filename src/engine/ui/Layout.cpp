#include "engine/ui/Layout.h"

#include "engine/core/World.h"
#include "engine/ui/Graphic.h"

namespace {
void ArrangeOne(Object& object, int axis) {
  for (size_t i = 0; i < object.Components().size(); ++i) {
    Component& component = *object.Components()[i];
    if ((component.marks & ArrangesMark) && component.Enabled())
      static_cast<Arranger&>(component).Arrange(axis);
  }
}

// Widths: a child whose size was changed by its parent is marked by that, and so reached too.
void ArrangeWidths(Object& object, std::vector<Object*>& reached) {
  object.layoutDirty = false;
  reached.push_back(&object);
  ArrangeOne(object, 0);
  for (size_t i = 0; i < object.ChildCount(); ++i) {
    Object& child = object.Child(i);
    if (child.layoutDirty && child.ActiveSelf() && !child.Destroyed()) ArrangeWidths(child, reached);
  }
}
}  // namespace

Arranger::Arranger() { marks |= ArrangesMark; }

void Layout::RebuildNow(Object& object) {
  Object* root = &object;
  while (root->Parent()) root = root->Parent();
  // A round marks what it changed; the next one finds nothing left to change there. More than a few are only
  // needed where components contradict one another, and those never agree.
  for (Object* top : {root, &object}) {
    std::vector<Object*> reached;
    for (int round = 0; round < 6 && top->layoutDirty; ++round) {
      reached.clear();
      ArrangeWidths(*top, reached);
      for (Object* one : reached) ArrangeOne(*one, 1);
    }
  }
}
