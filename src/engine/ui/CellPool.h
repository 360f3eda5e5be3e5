#pragma once
#include "engine/core/Object.h"

// Base of what a list shows for one item. A cell is used for many items in turn.
class CellView : public Component {
 public:
  int dataIndex = -1;   // the item that it shows, or has shown last
  int cellIndex = -1;   // the same, but counting on when the list loops
  bool active = false;  // in view
  std::string key;      // of the item; a row that has one glides to its new place (RowGlide)

  virtual void RefreshCellView() {}  // the item has changed while in view

 private:
  friend class CellPool;
  int kind = -1;
};

// Cells out of use, by the template that they were made from.
class CellPool {
 public:
  // One that waits here, still inactive, or a new one.
  CellView& Take(const std::string& path, Object& parent);
  CellView& Take(Object& model, Object& parent);
  void Return(CellView& cell);
  void Clear();  // destroys those that wait

 private:
  struct Kind {
    std::string path;
    Ref<Object> model;
    std::vector<Ref<CellView>> waiting;
  };
  CellView* Waiting(Kind& kind);
  static CellView& CellOf(Object& object, int kind);
  std::vector<Kind> kinds;
};
