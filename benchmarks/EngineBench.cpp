#include <benchmark/benchmark.h>

#include "engine/core/Tweens.h"
#include "engine/ui/ListView.h"

namespace {

struct Lively : Component {
  double seen = 0;
  void Update() override { seen = world().clock.time; }
};

// A busy screen: 10,000 objects, a tenth of them moving.
void StepWithTweens(benchmark::State& state) {
  World world;
  const int objects = 10'000, tweens = static_cast<int>(state.range(0));
  for (int i = 0; i < objects; ++i) {
    Object& object = world.Root().AddChild("object").AddChild("part");
    if (i % 10 == 0) object.Add<Lively>();
    if (i >= tweens) continue;
    TweenTo(object, Property::AnchoredPosition, {100, 100}, 0.7).Loops(Tween::Endless, Loop::ThereAndBack);
  }
  for (auto _ : state) world.Step(1.0 / 60);
}
BENCHMARK(StepWithTweens)->Arg(0)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);

struct Numbers : Component, ListSource {
  int count = 0;
  Ref<CellView> row;
  int GetNumberOfCells(ListView&) override { return count; }
  float GetCellViewSize(ListView&, int dataIndex) override { return dataIndex % 7 ? 160 : 80; }
  CellView* GetCellView(ListView& list, int, int) override { return &list.TakeCell<CellView>(*row); }
};

// The same swipes through a short list and a very long one.
void ScrollList(benchmark::State& state) {
  World world;
  Object& box = world.Root().AddChild("list");
  box.rect.Stretch();
  auto& list = box.Add<ListView>();
  auto& numbers = box.Add<Numbers>();
  Object& row = world.Root().AddChild("row");
  row.SetActive(false);
  numbers.row = row.Add<CellView>();
  numbers.count = static_cast<int>(state.range(0));
  list.SetSource(numbers);
  list.ReloadData();
  const float end = list.ListLength() - world.ScreenSize().y;
  float position = 0, step = 40;
  for (auto _ : state) {
    if (position + step < 0 || position + step > end) step = -step;
    list.SetListPosition(position += step);
    world.Step(1.0 / 60);
  }
  state.counters["cells"] = static_cast<double>(list.ActiveCells().size());
}
BENCHMARK(ScrollList)->Arg(20)->Arg(10'000)->Unit(benchmark::kMicrosecond);

}  // namespace
