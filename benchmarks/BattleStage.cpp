/*
 * Fills a world with a grid of twenty cards and the effects around them. The loop places the cards
 * and picks an effect by column, then beams and sparks are laid at places computed by the same
 * function. The tweens loop without end, so the stage keeps moving for as long as the world is
 * stepped.
 */
#include "benchmarks/BattleStage.h"

#include "engine/core/Tween.h"
#include "engine/ui/Line.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Snapshot.h"
#include "engine/ui/Templates.h"

namespace {

constexpr int columns = 5, rows = 4;

// Cards count from the left in rows from the top, around the middle of the stage. Card 7 is in
// column 2 and row 1, so it lies at (0, 200); card 0 lies at (-416, 600).
Vec2 PlaceOf(int card) {
  return {static_cast<float>(card % columns - columns / 2) * 208.0f,
          (1.5f - static_cast<float>(card / columns)) * 400.0f};
}

void AddGlow(Object& stage, Vec2 place) {
  Object& object = stage.AddChild("glow");
  object.rect.SetSize({230, 350});
  object.rect.SetAnchoredPosition(place);
  auto& glow = object.Add<Panel>();
  glow.shape = {.radii = Corners::All(30), .fill = Fill::Plain(Color::Hex("#FFC94A")), .softness = 30};
  TweenTo(glow, Property::Opacity, 0.2f, 0.5).Loops(Tween::Endless, Loop::ThereAndBack);
}

void AddBeam(Object& stage, Vec2 from, Vec2 to) {
  auto& beam = stage.AddChild("beam").Add<Line>();
  // The middle point is pushed 60 to the right so that the beam bends. From card 1 at (-208, 600)
  // to card 17 at (0, -600) it is (-44, 0) instead of (-104, 0).
  beam.points = {from, (from + to) * 0.5f + Vec2{60, 0}, to};
  beam.width = 26;
  // The first colour has no opacity, so the beam fades in from its start.
  beam.colors = {Color::Hex("#7FE0FF00"), Color::Hex("#7FE0FF"), Color::Hex("#FFFFFF")};
  TweenTo(beam, Property::Opacity, 0.4f, 0.2).Loops(Tween::Endless, Loop::ThereAndBack);
}

void AddSparks(Object& stage, Vec2 place) {
  Object& object = stage.AddChild("sparks");
  object.rect.SetAnchoredPosition(place);
  auto& sparks = object.Add<Particles>();
  sparks.rate = 80;
  sparks.size = {10, 34};
  sparks.glows = true;
}

}  // namespace

void BuildBattleStage(World& world) {
  Object& stage = world.Root().AddChild("stage");
  stage.rect.Stretch();
  stage.Add<Panel>().shape.fill = Fill::Vertical(Color::Hex("#2A3570"), Color::Hex("#0A0E24"));
  for (int card = 0; card < columns * rows; ++card) {
    const Vec2 place = PlaceOf(card);
    // There are five columns, so the remainder is the column: 0 turns, 1 glows, 2 flies. The glow
    // is added before its card, to come ahead of it among the stage's children.
    if (card % 5 == 1) AddGlow(stage, place);
    Object& object = Templates::Create("Parts/HeroCard", stage);
    object.rect.SetScale(0.31f);
    object.rect.SetAnchoredPosition(place);
    if (card % 5 == 0)
      TweenTo(object, Property::RotationLongWay, TurnValue{0, 360, 0}, 1).Loops(Tween::Endless);
    if (card % 5 == 2) {
      TweenTo(object, Property::AnchoredPosition, place + Vec2{90, 130}, 0.4)
          .Loops(Tween::Endless, Loop::ThereAndBack);
    }
    auto& picture = *object.Get<Snapshot>();
    if (card == 3) picture.SetMaterial("_Cutoff", 0.4f);
    if (card == 8) picture.SetMaterial("_ShineDistance", 0.5f);
  }
  // The ends are resting places: card 17 flies, but the beams keep pointing at where it started.
  for (const int card : {1, 8, 13}) AddBeam(stage, PlaceOf(card), PlaceOf(17));
  for (const int card : {4, 7, 17}) AddSparks(stage, PlaceOf(card));
}
