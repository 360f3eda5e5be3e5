#include "engine/ui/ListView.h"

#include <ranges>

#include "engine/core/World.h"
#include "engine/data/Log.h"
#include "engine/ui/Layout.h"
#include "engine/ui/RowGlide.h"
#include "engine/ui/Screen.h"

ListView::ListView(const ListView& other)
    : ScrollView(other),
      snap(other.snap),
      paddingBefore(other.paddingBefore),
      paddingAfter(other.paddingAfter),
      sidePadding(other.sidePadding),
      spacing(other.spacing),
      looping(other.looping) {}

void ListView::Bind(Binder& bind) {
  ScrollView::Bind(bind);
  Vec2 padding{paddingBefore, paddingAfter};
  bind.Value("padding", padding)
      .Value("sidePadding", sidePadding)
      .Value("spacing", spacing)
      .Value("loop", looping)
      .Value("snap", snap.automatic);
  paddingBefore = padding.x;
  paddingAfter = padding.y;
}

void ListView::Awake() {
  ScrollView::Awake();
  // A copied list starts without the cells that its model had in view.
  if (Object* copied = object().Child("Cells")) copied->Destroy();
}

Object& ListView::Home() {
  if (!home) {
    home = object().AddChild("Cells");
    home->rect.Stretch();
  }
  return *home;
}

// --- Contents ---

void ListView::ReloadData(bool keepPosition) {
  keepsPosition = keepPosition;
  // A cell asked for it, or a finger is to get what it has pressed: later.
  wantsReload = showing || world().Get<Screen>().Holds(object());
  if (!wantsReload) Load();
}

void ListView::Load() {
  const RowGlide glide(*this);
  wantsReload = false;
  if (!keepsPosition) StopScrolling();
  HideAll();
  Layout::RebuildNow(object());  // a list that was made just now has its right size
  window = object().rect.Size();
  ReadSizes();
  Measure();
  if (!keepsPosition) Axis().Set(0);
  if (!IsDragged() && Axis().Clamped(Axis().Position()) != Axis().Position())
    Axis().Set(Axis().Clamped(Axis().Position()));
  Moved();
}

void ListView::ReadSizes() {
  const bool alive = source && sourceAlive;
  const int count = alive ? std::max(source->GetNumberOfCells(*this), 0) : 0;
  sums.assign(1, 0);
  sums.reserve(static_cast<size_t>(count) + 1);
  for (int i = 0; i < count; ++i) sums.push_back(sums.back() + source->GetCellViewSize(*this, i));
}

void ListView::RefreshActiveCellViews() {
  for (CellView* cell : ActiveCells()) cell->RefreshCellView();
}

void ListView::ClearAll(bool alsoPool) {
  wantsReload = false;
  if (showing) {
    wantsClear = alsoPool;
    return;
  }
  StopScrolling();
  HideAll();
  sums.assign(1, 0);
  Axis().Set(0);
  if (alsoPool) pool.Clear();
}

void ListView::SetPadding(float before, float after) {
  paddingBefore = before;
  paddingAfter = after;
  Measure();
  Moved();
}
void ListView::SetSidePadding(float each) {
  sidePadding = each;
  Measure();
  Moved();
}
void ListView::SetSpacing(float between) {
  spacing = between;
  Measure();
  Moved();
}
void ListView::SetLooping(bool value) {
  if (looping == value) return;
  looping = value;
  ReloadData(true);
}

// --- Measures ---

double ListView::Length() const {
  if (Count() == 0) return 0;
  if (looping) return sums.back() + Count() * static_cast<double>(spacing);
  return paddingBefore + sums.back() + (Count() - 1) * static_cast<double>(spacing) + paddingAfter;
}

int ListView::Lap(int index) const {
  if (!looping || Count() == 0) return 0;
  return index >= 0 ? index / Count() : -((Count() - 1 - index) / Count());
}

double ListView::CellStart(int index) const {
  const int data = DataIndex(index);
  const double within = sums[data] + data * static_cast<double>(spacing);
  return looping ? Lap(index) * Length() + within : paddingBefore + within;
}

double ListView::CellSize(int index) const {
  const int data = DataIndex(index);
  return sums[data + 1] - sums[data];
}

// The cell at a place, or the last one before it.
int ListView::IndexAt(double place) const {
  const int lap = looping ? static_cast<int>(std::floor(place / Length())) : 0;
  const double within = looping ? place - lap * Length() : place - paddingBefore;
  const auto reached = [&](int data) { return sums[data] + data * static_cast<double>(spacing) <= within; };
  // Mostly it is the cell that was in front, or the one beside it.
  int low = cells.empty() ? 0 : DataIndex(cells.front().index), step = 1;
  while (low > 0 && !reached(low)) low = std::max(low - std::exchange(step, step * 2), 0);
  step = 1;
  while (low + step < Count() && reached(low + step)) low += std::exchange(step, step * 2);
  for (int high = std::min(low + step, Count()); high - low > 1;) {
    const int middle = (low + high) / 2;
    (reached(middle) ? low : high) = middle;
  }
  return lap * Count() + low;
}

void ListView::Measure() {
  SetLength({});
  const Vec2 size = object().rect.Size();
  ScrollAxis& axis = Axis();
  if (size != window && !showing && !wantsReload) {
    // Sizes of cells follow that of the list; what is in view stays there.
    const bool known = Count() > 0 && Length() > 0;
    const int first = known ? IndexAt(axis.Position()) : 0;
    const double part =
        known && CellSize(first) > 0 ? (axis.Position() - CellStart(first)) / CellSize(first) : 0;
    const bool atStart = axis.Position() == 0;
    const int count = Count();
    window = size;
    ReadSizes();
    if (Count() != count) HideAll();  // the source has changed without telling
    if (known && !atStart && DataIndex(first) < Count()) axis.Set(CellStart(first) + part * CellSize(first));
    if (known) ShowCells();
  }
  axis.endless = looping && Length() > 0;
  axis.end = std::max(Length() - axis.view, 0.0);
}

// --- Cells ---

void ListView::Moved() {
  if (wantsReload && !showing && !cells.empty()) return Load();  // the source has no such cells any more
  ShowCells();
  listScrolled(ListPosition());
  scrolled(ScrollPosition());
}

void ListView::ShowCells() {
  showAgain = true;
  if (showing) return;
  showing = true;
  while (std::exchange(showAgain, false)) {
    const double from = Axis().Position(), to = from + Axis().view;
    if (Length() <= 0 || window.x <= 0 || window.y <= 0) break;
    const int first = IndexAt(from), last = std::max(IndexAt(to - 0.01), first);
    const auto hideFirst = [&] {
      const Shown cell = cells.front();
      cells.pop_front();
      Hide(cell);
    };
    while (!cells.empty() && cells.front().index < first) hideFirst();
    while (!cells.empty() && cells.back().index > last) {
      const Shown cell = cells.back();
      cells.pop_back();
      Hide(cell);
    }
    if (cells.empty()) Show(first, false);
    while (cells.front().index > first) Show(cells.front().index - 1, true);
    while (cells.back().index < last) Show(cells.back().index + 1, false);
    for (const Shown& cell : cells) Place(cell);
  }
  showing = false;
  if (wantsClear) ClearAll(*std::exchange(wantsClear, std::nullopt));
}

void ListView::Use(CellView& cell) {
  if (cell.dataIndex >= 0) cellViewReused(cell);
  cell.dataIndex = cell.cellIndex = -1;
  cell.key.clear();
  cell.object().SetActive(true);
}

void ListView::Show(int index, bool atFront) {
  const int dataIndex = DataIndex(index);
  Shown cell{index, nullptr};
  try {
    if (source && sourceAlive) cell.view = source->GetCellView(*this, dataIndex, index);
  } catch (const std::exception& error) {
    LogError("'{}' has no cell for item {}: {}", object().name, dataIndex, error.what());
  }
  atFront ? cells.push_front(cell) : cells.push_back(cell);
  if (!cell.view) return;
  cell.view->dataIndex = dataIndex;
  cell.view->cellIndex = index;
  cell.view->active = true;
  // Where cells overlap, each lies above the one before it.
  Object& object = cell.view->object();
  atFront ? object.SetAsFirstSibling() : object.SetAsLastSibling();
  Place(cell);
  cellViewVisibilityChanged(*cell.view);
}

void ListView::Hide(Shown cell) {
  if (!cell.view) return;
  cell.view->active = false;
  cellViewVisibilityChanged(*cell.view);
  if (!cell.view) return;
  cell.view->object().SetActive(false);
  pool.Return(*cell.view);
}

void ListView::HideAll() {
  const auto all = std::exchange(cells, {});
  for (const Shown& cell : all | std::views::reverse) Hide(cell);  // see CellPool::Waiting
}

void ListView::Place(const Shown& cell) {
  if (!cell.view) return;
  RectTransform& rect = cell.view->object().rect;
  const double size = CellSize(cell.index);
  const float length = static_cast<float>(size), sides = -2 * sidePadding;
  const float middle = static_cast<float>(CellStart(cell.index) - Axis().Position() + size / 2);
  rect.SetPivot({0.5f, 0.5f});
  rect.SetAnchors({0, horizontal ? 0.0f : 1.0f}, {horizontal ? 0.0f : 1.0f, 1});
  rect.SetSizeDelta(horizontal ? Vec2{length, sides} : Vec2{sides, length});
  rect.SetAnchoredPosition(horizontal ? Vec2{middle, 0} : Vec2{0, -middle});
}

CellView* ListView::CellAt(int dataIndex) const {
  for (const Shown& cell : cells) {
    if (cell.view && cell.view->dataIndex == dataIndex) return cell.view;
  }
  return nullptr;
}

std::vector<CellView*> ListView::ActiveCells() const {
  std::vector<CellView*> active;
  for (const Shown& cell : cells) {
    if (cell.view) active.push_back(cell.view);
  }
  return active;
}

// --- Position ---

float ListView::ListPosition() const {
  const double position = Axis().Position();
  return static_cast<float>(looping && Length() > 0 ? position - std::floor(position / Length()) * Length()
                                                    : position);
}

void ListView::SetListPosition(float place) {
  SetScrollPosition(horizontal ? Vec2{place, 0} : Vec2{0, place});
}

int ListView::DataIndexAt(float scrollerOffset) const {
  return Length() <= 0 ? -1 : DataIndex(IndexAt(Axis().Position() + scrollerOffset * Axis().view));
}

double ListView::Destination(int index, const ListJump& jump) const {
  const double gap = jump.countSpacing ? spacing : 0;
  return CellStart(index) - gap + (CellSize(index) + 2 * gap) * jump.cellOffset -
         jump.scrollerOffset * Axis().view;
}

void ListView::JumpToDataIndex(int dataIndex, const ListJump& jump) {
  if (wantsReload && !showing) Load();
  Measure();
  if (dataIndex < 0 || Length() <= 0) {
    if (jump.onComplete) jump.onComplete();
    return;
  }
  int index = std::min(dataIndex, Count() - 1);
  if (looping) {
    const double laps = (Axis().Position() - Destination(index, jump)) / Length();
    constexpr double almost = 1e-6;
    const double lap = jump.way == JumpWay::Closest   ? std::round(laps)
                       : jump.way == JumpWay::Forward ? std::ceil(laps - almost)
                                                      : std::floor(laps + almost);
    index += static_cast<int>(lap) * Count();
  }
  JumpTo(index, jump);
}

void ListView::JumpTo(int index, const ListJump& jump) {
  snapPending = false;
  const double way = Axis().Clamped(Destination(index, jump)) - Axis().Position();
  if (jump.seconds > 0) {
    GlideBy(horizontal ? way : 0, horizontal ? 0 : way, jump.seconds, jump.easing)
        .OnComplete(jump.onComplete);
    return;
  }
  StopScrolling();
  if (way != 0) {
    Axis().Set(Axis().Position() + way);
    Moved();
  }
  if (jump.onComplete) jump.onComplete();
}

void ListView::SnapNow() {
  if (Length() <= 0) return;
  Measure();
  const int index = IndexAt(Axis().Position() + snap.watchOffset * Axis().view);
  JumpTo(index, {.scrollerOffset = snap.jumpToOffset,
                 .cellOffset = snap.cellCenterOffset,
                 .countSpacing = snap.countSpacing,
                 .seconds = snap.seconds,
                 .easing = snap.easing,
                 .onComplete = [this, index] {
                   if (Count() > 0) snapped(DataIndex(index));
                 }});
}

void ListView::OnEndDrag(Pointer& pointer) {
  const bool dragged = IsDragged();
  snapPending = snap.automatic;
  ScrollView::OnEndDrag(pointer);
  if (!dragged) snapPending = false;
}

void ListView::Update() {
  if (wantsReload) ReloadData(keepsPosition);
  ScrollView::Update();
  const double position = Axis().Position();
  const bool inside = Axis().Clamped(position) == position;
  if (!snapPending || IsDragged() || !inside || std::abs(Axis().Velocity()) > snap.speed) return;
  snapPending = false;
  SnapNow();
}
