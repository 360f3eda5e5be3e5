#include "engine/ui/ListView.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Screen.h"

namespace {

struct Row : CellView, PressHandler, ClickHandler {
  int item = -1, refreshed = 0;
  std::vector<int>* pressed = nullptr;  // by a finger
  void OnPointerClick(Pointer&) override { pressed->push_back(item); }
  void RefreshCellView() override { ++refreshed; }
};
struct Header : CellView {};

// Every tenth item is a header of 50, the others are rows of 100.
struct Album : Component, ListSource {
  int count = 0, made = 0;
  int first = 0;
  std::vector<int> pressed;
  float headerSize = 50, rowSize = 100;
  Ref<Header> header;
  Ref<Row> row;

  int GetNumberOfCells(ListView&) override { return count; }
  float GetCellViewSize(ListView&, int dataIndex) override { return dataIndex % 10 ? rowSize : headerSize; }
  CellView* GetCellView(ListView& list, int dataIndex, int) override {
    ++made;
    if (dataIndex % 10 == 0) return &list.TakeCell<Header>(*header);
    auto& cell = list.TakeCell<Row>(*row);
    cell.item = first + dataIndex;
    cell.key = std::to_string(cell.item);
    cell.pressed = &pressed;
    return &cell;
  }
};

struct ListViewTest : testing::Test {
  World world{{1000, 1000}};
  Object& box = world.Root().AddChild("list");
  ListView& list = box.Add<ListView>();
  Album& album = box.Add<Album>();

  ListViewTest() {
    box.rect.SetSizeDelta({400, 500});
    album.header = Template<Header>("header");
    album.row = Template<Row>("row");
    album.row->object().AddChild("body").Add<Panel>().SetFill(Color::White());
    album.row->object().Child(0).rect.Stretch();
    list.SetSource(album);
  }
  template <class T>
  T& Template(const char* name) {
    Object& object = world.Root().AddChild(name);
    object.SetActive(false);
    return object.Add<T>();
  }
  void Load(int count) {
    album.count = count;
    list.ReloadData();
  }
  std::vector<int> Items() const {
    std::vector<int> items;
    for (CellView* cell : list.ActiveCells()) items.push_back(cell->dataIndex);
    return items;
  }
  size_t CellObjects() const { return box.Child("Cells")->ChildCount(); }
  // The distance of a cell's upper edge from that of the list.
  float Top(int dataIndex) const {
    return box.rect.WorldRect().Bottom() - list.CellAt(dataIndex)->object().rect.WorldRect().Bottom();
  }
  void Touch(InputEvent::Type type, int finger = 0) {
    world.Get<Screen>().Handle({.type = type, .pointer = finger, .position = {500, 500}});
  }
  void Tap() {
    Touch(InputEvent::Type::PointerDown);
    world.Run(0.1);
    Touch(InputEvent::Type::PointerUp);
  }
  void Swipe(Vec2 way, double seconds) {
    Pointer pointer{.position = {500, 500}, .pressPosition = {500, 500}};
    const int frames = 6;
    for (int i = 0; i < frames; ++i) {
      pointer.delta = way / frames;
      pointer.position += pointer.delta;
      if (i == 0 && !list.OnBeginDrag(pointer)) return;
      list.OnDrag(pointer);
      world.Step(seconds / frames);
    }
    list.OnEndDrag(pointer);
  }
};

TEST_F(ListViewTest, HasCellsForWhatIsInViewOnly) {
  album.count = 10'000;
  world.Step(0.01);  // the source alone makes it load
  EXPECT_EQ(Items(), (std::vector{0, 1, 2, 3, 4, 5}));
  EXPECT_FLOAT_EQ(Top(1), 50);
  for (int place = 0; place < 900'000; place += 777) list.SetListPosition(static_cast<float>(place));
  EXPECT_LE(CellObjects(), 9u);
  list.SetListPosition(1e9f);
  EXPECT_EQ(list.LastDataIndex(), 9'999);
  EXPECT_FLOAT_EQ(Top(9'999), 400);
  EXPECT_EQ(static_cast<Row*>(list.CellAt(9'999))->item, 9'999);
}

TEST_F(ListViewTest, TellsOfCellsThatComeGoAndAreReused) {
  Load(100);
  std::string told;
  list.cellViewVisibilityChanged.Add(
      [&](CellView& cell) { told += fmt::format("{}{} ", cell.active ? '+' : '-', cell.dataIndex); });
  list.cellViewReused.Add([&](CellView& cell) { told += fmt::format("reused{} ", cell.dataIndex); });
  list.SetListPosition(160);
  EXPECT_EQ(told, "-0 -1 reused1 +6 +7 ");
  told.clear();
  list.SetListPosition(260);
  EXPECT_EQ(told, "-2 reused2 +8 ");
}

TEST_F(ListViewTest, ReloadsRefreshesAndClears) {
  Load(100);
  list.SetListPosition(333);
  album.made = 0;
  list.RefreshActiveCellViews();
  EXPECT_EQ(static_cast<Row*>(list.CellAt(5))->refreshed, 1);
  EXPECT_EQ(album.made, 0);
  list.ReloadData(true);
  EXPECT_FLOAT_EQ(list.ListPosition(), 333);
  EXPECT_GT(album.made, 0);
  album.count = 6;
  list.ReloadData(true);
  EXPECT_FLOAT_EQ(list.ListPosition(), 50);  // all that is left to scroll
  list.ReloadData();
  EXPECT_EQ(list.FirstDataIndex(), 0);

  const size_t objects = CellObjects();
  list.ClearAll(false);
  EXPECT_TRUE(Items().empty());
  Load(6);
  EXPECT_EQ(CellObjects(), objects);
  list.ClearAll();
  world.Step(0);
  EXPECT_EQ(CellObjects(), 0u);
  Load(0);
  list.JumpToDataIndex(3);
  list.SnapNow();
  EXPECT_EQ(list.DataIndexAt(0.5f), -1);
}

TEST_F(ListViewTest, JumpsToAnyPlaceOfAnyCell) {
  Load(100);
  list.JumpToDataIndex(20);
  EXPECT_FLOAT_EQ(Top(20), 0);
  list.JumpToDataIndex(35, {.scrollerOffset = 0.5f, .cellOffset = 0.5f});
  EXPECT_FLOAT_EQ(Top(35), 200);
  list.JumpToDataIndex(-1);
  EXPECT_FLOAT_EQ(Top(35), 200);
  list.JumpToDataIndex(5000);
  EXPECT_EQ(list.LastDataIndex(), 99);

  list.SetSpacing(20);
  list.SetPadding(30, 40);
  list.JumpToDataIndex(20, {.countSpacing = true});
  EXPECT_FLOAT_EQ(Top(20), 20);
  list.JumpToDataIndex(0);
  EXPECT_FLOAT_EQ(Top(0), 0);
  list.SetListPosition(0);
  EXPECT_FLOAT_EQ(Top(0), 30);

  bool arrived = false;
  list.JumpToDataIndex(40, {.seconds = 0.5, .onComplete = [&] { arrived = true; }});
  world.Step(0.25);
  EXPECT_FALSE(arrived);
  EXPECT_TRUE(list.IsScrolling());
  world.Run(0.5);
  EXPECT_TRUE(arrived);
  EXPECT_FALSE(list.IsScrolling());
  EXPECT_NEAR(Top(40), 0, 0.001);
}

TEST_F(ListViewTest, LoopsWithoutEnd) {
  list.SetLooping(true);
  Load(10);  // 950 long
  list.SetListPosition(-100);
  EXPECT_EQ(Items(), (std::vector{9, 0, 1, 2, 3, 4}));
  EXPECT_FLOAT_EQ(list.ListPosition(), 850);
  EXPECT_FLOAT_EQ(Top(0), 100);
  const auto distance = [&](JumpWay way) {
    list.SetListPosition(0);
    float travelled = 0, last = 0;
    const auto id = list.scrolled.Add([&](Vec2 place) { travelled += place.y - last, last = place.y; });
    list.JumpToDataIndex(8, {.seconds = 0.1, .way = way});
    world.Run(0.2);
    list.scrolled.Remove(id);
    return travelled;
  };
  EXPECT_NEAR(distance(JumpWay::Closest), -200, 0.01);
  EXPECT_NEAR(distance(JumpWay::Forward), 750, 0.01);
  EXPECT_NEAR(distance(JumpWay::Backward), -200, 0.01);
}

TEST_F(ListViewTest, PagesSettleInTheDirectionOfTheSwipe) {
  album.headerSize = album.rowSize = 400;
  list.horizontal = true;
  list.vertical = false;
  int page = -1;
  list.snapped.Add([&](int dataIndex) { page = dataIndex; });
  bool forward = false;
  float last = 0;
  list.listScrolled.Add([&](float place) { forward = place > std::exchange(last, place); });
  list.dragEnded.Add([&] {
    list.snap.watchOffset = list.snap.jumpToOffset = list.snap.cellCenterOffset = forward ? 1 : 0;
    list.SnapNow();
  });
  Load(5);
  Swipe({-60, 0}, 0.1);
  world.Run(1);
  EXPECT_EQ(page, 1);
  EXPECT_NEAR(list.ListPosition(), 400, 0.01);
  Swipe({-60, 0}, 0.1);
  world.Run(1);
  EXPECT_EQ(page, 2);
  Swipe({60, 0}, 0.1);
  world.Run(1);
  EXPECT_EQ(page, 1);
  Swipe({0, 300}, 0.1);  // not its direction
  EXPECT_NEAR(list.ListPosition(), 400, 0.01);
}

TEST_F(ListViewTest, SwipesGoOnSlowDownAndSpringBackAtTheEnds) {
  Load(100);
  std::vector<bool> moving;
  list.scrollingChanged.Add([&](bool now) { moving.push_back(now); });
  Swipe({0, 300}, 0.1);
  const float released = list.ListPosition();
  EXPECT_NEAR(released, 300, 0.01);
  world.Run(5);
  EXPECT_GT(list.ListPosition(), released + 500);
  EXPECT_EQ(moving, (std::vector{true, false}));

  list.SetListPosition(0);
  Swipe({0, -300}, 0.5);
  EXPECT_LT(list.ListPosition(), -50);
  EXPECT_GT(list.ListPosition(), -250);
  world.Run(3);
  EXPECT_EQ(list.ListPosition(), 0);
  list.elastic = false;
  Swipe({0, -300}, 0.5);
  EXPECT_EQ(list.ListPosition(), 0);

  list.snap.automatic = true;
  list.snap.watchOffset = list.snap.jumpToOffset = list.snap.cellCenterOffset = 0;
  Swipe({0, 220}, 0.1);
  world.Run(5);
  EXPECT_NEAR(Top(list.FirstDataIndex()), 0, 0.01);
}

TEST_F(ListViewTest, KeepsItsPlaceWhenItsSizeChanges) {
  Load(100);
  list.JumpToDataIndex(30);
  album.rowSize = album.headerSize = 250;
  box.rect.SetSizeDelta({800, 600});
  world.Step(0.01);
  EXPECT_NEAR(Top(30), 0, 0.01);
  EXPECT_FLOAT_EQ(list.CellAt(30)->object().rect.Height(), 250);
}

TEST_F(ListViewTest, AFingerGetsWhatItHasPressed) {
  Load(100);
  world.Run(0.5);
  const auto isAnew = [&] { return static_cast<Row*>(list.CellAt(1))->item == album.first + 1; };
  Touch(InputEvent::Type::PointerDown);
  album.first = 100;
  for (const bool keepsPosition : {true, false}) list.ReloadData(keepsPosition);
  world.Run(1);
  EXPECT_FALSE(isAnew());
  Touch(InputEvent::Type::PointerUp);
  EXPECT_EQ(album.pressed, std::vector{2});
  world.Step(0.01);
  EXPECT_TRUE(isAnew());

  Tap();
  EXPECT_EQ(album.pressed.size(), 1u) << "it has only just come";
  world.Run(1);
  Tap();
  EXPECT_EQ(album.pressed, (std::vector{2, 102}));

  // Where it moves all the same, there may be no such rows any more.
  world.Run(1);
  Touch(InputEvent::Type::PointerDown);
  album.first = 200;
  album.count = 10;
  list.ReloadData(true);
  list.SetListPosition(100);
  EXPECT_TRUE(isAnew());
  EXPECT_EQ(list.LastDataIndex(), 6);
  world.Run(1);
  Touch(InputEvent::Type::PointerUp);
  EXPECT_EQ(album.pressed.size(), 2u);

  Touch(InputEvent::Type::PointerDown);
  list.ClearAll(false);
  list.ReloadData();
  EXPECT_TRUE(isAnew()) << "nothing is left to wait for";
}

TEST_F(ListViewTest, ATouchStopsASwungList) {
  Load(1000);
  world.Run(0.5);
  Swipe({0, 300}, 0.1);
  world.Run(0.1);
  Touch(InputEvent::Type::PointerDown);
  const float place = list.ListPosition();
  world.Run(1);
  EXPECT_FLOAT_EQ(list.ListPosition(), place);
  Touch(InputEvent::Type::PointerUp);
  EXPECT_TRUE(album.pressed.empty());
}

TEST_F(ListViewTest, MayBeReloadedAndClearedFromItsOwnEvents) {
  int reloads = 0;
  list.cellViewVisibilityChanged.Add([&](CellView&) {
    if (++reloads == 3) list.ReloadData();
    if (reloads == 30) list.ClearAll();
  });
  Load(100);
  world.Run(0.1);
  EXPECT_EQ(list.FirstDataIndex(), 0);
  while (reloads < 30) list.SetListPosition(list.ListPosition() + 100);
  EXPECT_TRUE(Items().empty());

  box.Clone();  // starts empty and harmless
  world.Step(0.1);
}

}  // namespace
