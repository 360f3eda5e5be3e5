/*
 * Times one world step of a sixtieth of a second over 10,000 nested objects, with none, 1,000 or
 * 10,000 of them driven by endless tweens.
 */
#include <benchmark/benchmark.h>

#include "engine/core/Tweens.h"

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
    // With 1,000 tweens, objects 0 to 999 get one and the other 9,000 stay where they are.
    if (i >= tweens) continue;
    TweenTo(object, Property::AnchoredPosition, {100, 100}, 0.7).Loops(Tween::Endless, Loop::ThereAndBack);
  }
  for (auto _ : state) world.Step(1.0 / 60);
}
BENCHMARK(StepWithTweens)->Arg(0)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);

}  // namespace
