#pragma once
#include "engine/core/TypeName.h"
#include "engine/ui/CellPool.h"
#include "engine/ui/ScrollView.h"

class ListView;

// What a list shows. It is asked for all sizes at once, and for a cell when that one comes into view.
class ListSource {
 public:
  virtual ~ListSource() = default;
  virtual int GetNumberOfCells(ListView& list) = 0;
  virtual float GetCellViewSize(ListView& list, int dataIndex) = 0;  // its height, or width when horizontal
  // Normally list.TakeCell<MyCell>(template), filled with the item. `cellIndex` counts on when a list loops.
  virtual CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) = 0;
};

// Which lap a looping list jumps to.
enum class JumpWay { Closest, Forward, Backward };

struct ListJump {
  float scrollerOffset = 0;   // the place in the window where it ends up: 0 at its start, 1 at its end
  float cellOffset = 0;       // and which part of the cell lies there
  bool countSpacing = false;  // the gaps beside the cell belong to it
  double seconds = 0;         // 0: at once
  Easing easing = Easing::Linear;
  JumpWay way = JumpWay::Closest;
  std::function<void()> onComplete;
};

// A scrolling list that has objects only for the items in view, and uses them again: 10,000 items cost what
// 10 do.
//
//   list->SetSource(*this);  // loads at the next frame, or with ReloadData() now
//
//   CellView* FriendsController::GetCellView(ListView& list, int dataIndex, int) {
//     auto& cell = list.TakeCell<FriendCell>("Cells/FriendCell");
//     cell.SetData(friends[dataIndex]);
//     return &cell;
//   }
class ListView : public ScrollView {
 public:
  ListView() = default;
  ListView(const ListView& other);  // the settings only

  // --- Contents ---
  template <class Source>
  void SetSource(Source& newSource) {
    source = &newSource;
    sourceAlive = newSource;
    wantsReload = true;
  }
  // At once, unless a finger holds something in it: then when that lets go, or when the list moves.
  void ReloadData(bool keepPosition = false);
  void RefreshActiveCellViews();  // calls RefreshCellView of those in view
  // Empty until the next reload. The pool keeps unused cells unless it is cleared too.
  void ClearAll(bool alsoPool = true);

  // A cell made from a template, or one used before. Templates are layouts by path, or objects of the screen.
  template <class T>
  T& TakeCell(const std::string& path) {
    return Typed<T>(pool.Take(path, Home()));
  }
  template <class T>
  T& TakeCell(Component& model) {
    return Typed<T>(pool.Take(model.object(), Home()));
  }

  // --- Looks; all may change at any time ---
  void SetPadding(float before, float after);
  void SetSidePadding(float each);
  void SetSpacing(float between);
  void SetLooping(bool value);
  float Spacing() const { return spacing; }

  // --- Position ---
  float ListPosition() const;  // within the first lap when looping
  void SetListPosition(float place);
  float ListLength() const { return static_cast<float>(Length()); }
  // Past the end means the last one; -1 goes nowhere.
  void JumpToDataIndex(int dataIndex, const ListJump& jump = {});
  int DataIndexAt(float scrollerOffset) const;  // by place in the window; -1 when empty
  int FirstDataIndex() const { return cells.empty() ? -1 : DataIndex(cells.front().index); }
  int LastDataIndex() const { return cells.empty() ? -1 : DataIndex(cells.back().index); }
  CellView* CellAt(int dataIndex) const;  // null when it isn't in view
  std::vector<CellView*> ActiveCells() const;

  // --- Coming to rest at a cell ---
  struct Snap {
    bool automatic = false;         // after each swipe; otherwise when SnapNow is called
    float watchOffset = 0.5f;       // the cell at this place of the window ...
    float jumpToOffset = 0.5f;      // ... comes to rest at this one ...
    float cellCenterOffset = 0.5f;  // ... with this part of itself
    bool countSpacing = false;
    float speed = 600;  // an automatic snap begins when the list is slower than this
    double seconds = 0.3;
    Easing easing;
  } snap;
  void SnapNow();

  // --- Events ---
  Event<CellView&> cellViewVisibilityChanged;  // cell.active says which
  Event<CellView&> cellViewReused;             // an old cell is about to get new contents
  Event<float> listScrolled;                   // the position, also after each reload
  Event<int> snapped;                          // data index

  void Bind(Binder& bind) override;
  void Awake() override;
  void Update() override;
  void OnEndDrag(Pointer& pointer) override;

 protected:
  void Measure() override;
  void Moved() override;

 private:
  struct Shown {
    int index;  // counts on through the laps of a looping list
    Ref<CellView> view;
  };

  template <class T>
  T& Typed(CellView& cell) {
    T* typed = dynamic_cast<T*>(&cell);
    if (!typed) throw std::logic_error(cell.object().name + " is no " + TypeName<T>());
    Use(cell);
    return *typed;
  }

  void Use(CellView& cell);

  const ScrollAxis& Axis() const { return horizontal ? x : y; }
  ScrollAxis& Axis() { return horizontal ? x : y; }
  int Count() const { return static_cast<int>(sums.size()) - 1; }
  double Length() const;  // with padding; of one lap when looping
  int Lap(int index) const;
  int DataIndex(int index) const { return index - Lap(index) * Count(); }
  double CellStart(int index) const;  // of a cell, from the start of the first lap
  double CellSize(int index) const;
  int IndexAt(double place) const;
  double Destination(int index, const ListJump& jump) const;
  void JumpTo(int index, const ListJump& jump);
  Object& Home();

  void Load();
  void ReadSizes();
  void HideAll();
  void ShowCells();
  void Show(int index, bool atFront);
  void Hide(Shown cell);
  void Place(const Shown& cell);

  ListSource* source = nullptr;
  Ref<const Referable> sourceAlive;
  CellPool pool;
  Ref<Object> home;
  std::vector<double> sums{0};  // of the sizes before each cell, and of all
  std::deque<Shown> cells;
  Vec2 window;
  float paddingBefore = 0, paddingAfter = 0, sidePadding = 0, spacing = 0;
  bool looping = false;
  bool wantsReload = false, keepsPosition = false, showing = false, showAgain = false;
  std::optional<bool> wantsClear;  // asked for while cells are being shown
  bool snapPending = false;
};
