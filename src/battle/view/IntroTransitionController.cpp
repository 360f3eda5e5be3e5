#include "battle/view/IntroTransitionController.h"

#include "app/Localised.h"
#include "battle/view/ArenaTexts.h"
#include "battle/view/BattlePace.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/audio/Sounds.h"
#include "ui/effects/AlbumsData.h"

namespace {
Registered<IntroTransitionController> registered;

// How an album's banner comes in, and what flies about it. Places are parts of the screen.
struct Movement {
  std::string_view album;
  Vec2 from, to;
  float turn, scale;  // at first
  Easing easing;
  const char* spark;  // empty: soft dots
  float direction, gravity;
  float shake;  // of the scenery
};
const Movement movements[] = {
    {"", {-1, 0}, {1, 0}, 0, 1, Easing::OutBack, "Effects/Spark", 0, 0, 0},                  // any other
    {"SEA", {0, -0.6f}, {0, -0.6f}, 8, 1, Easing::OutBack, "", 90, 160, 0},                  // a wave
    {"LOL", {-1, -0.2f}, {1, 0.2f}, -14, 1, Easing::OutCubic, "Effects/Star", 30, -120, 0},  // a leap
    {"SPA", {0, 0}, {0, 0.6f}, 0, 0.05f, Easing::OutCubic, "Effects/Star", 90, 0, 16},  // out of the deep
    {"PAL", {0, 0.7f}, {0, -0.7f}, 0, 1, Easing::OutBounce, "", 90, -900, 12},          // a rock falls
    {"GEO", {1, 0}, {-1, 0}, 0, 1, Easing::OutCubic, "", 180, 0, 0},                    // the earth turns
    {"SCI", {0, 0}, {0, 0}, 0, 1.8f, Easing::OutElastic, "Effects/Spark", 90, 0, 0},    // a reaction
    {"TECH", {1, 0}, {1, 0}, 0, 1, Easing::OutQuint, "Effects/Spark", 0, 0, 0},         // switched on
    {"ARTS", {-0.6f, 0.4f}, {0.6f, 0.4f}, 40, 0.4f, Easing::OutBack, "Effects/Star", 90, -500, 0},  // a
                                                                                                    // stroke
    {"EXP", {-1, 0.3f}, {1, -0.3f}, 10, 1, Easing::OutSine, "Effects/Spark", 60, -200, 0},          // a sail
};

const Movement& MovementOf(const std::string& album) {
  const auto* found = std::ranges::find(movements, album, &Movement::album);
  return found == std::end(movements) ? movements[0] : *found;
}
}  // namespace

void IntroTransitionController::Bind(Binder& bind) {
  bind("currentArena", currentArena)("nextArena", nextArena)("banner", banner)("bannerPanel", bannerPanel);
  bind("genericBg", genericBg)("bannerCollection", bannerCollection);
  bind("curtain", curtain)("curtainEdge", curtainEdges)("stage", stage)("arenaZoom", arenaZoom);
  bind("albumIcon", albumIcon)("roundText", roundText)("arenaText", arenaText)("sparks", sparks);
}

void IntroTransitionController::ChangeScenery(const std::string& albumKey) {
  const std::string before = std::exchange(shownAlbum, albumKey);
  if (albumKey == before) return;
  if (before.empty()) {
    currentArena->SetSprite("Game/Arenas/" + albumKey);
    return FadeOutAndRemoveGenericBackground();
  }
  nextArena->SetSprite("Game/Arenas/" + albumKey);
  curtain->SetActive(true);
  for (const auto& edge : curtainEdges)
    edge->color = AlbumsData::ColourOf(albumKey, AlbumsData::Shade::Light);
  stage->rect.SetSize(curtain->Parent()->rect.Size());
  // From the banner up and down: a frame draws only what has come into view.
  const auto open = [this](float part) {
    curtain->rect.SetAnchors({0, 0.5f - part / 2}, {1, 0.5f + part / 2});
  };
  open(0);
  TweenValue(curtain, 0.0f, 1, BattlePace::changeScenery, open).Ease(Easing::InOutSine).OnComplete([this] {
    currentArena->SetSprite(nextArena->SpriteName());
    curtain->SetActive(false);
  });
}

void IntroTransitionController::FadeOutAndRemoveGenericBackground() {
  TweenTo(*genericBg, Property::Opacity, 0, 1).OnComplete([this] { genericBg->object().Destroy(); });
}

Routine IntroTransitionController::ShowBanner(RoundLozenge round, int roundNumber) {
  albumIcon->SetSprite("Icons/Album" + round.albumKey);
  bannerPanel->SetFill(Fill::Horizontal(AlbumsData::ColourOf(round.albumKey, AlbumsData::Shade::Deep),
                                        AlbumsData::ColourOf(round.albumKey)));
  roundText->SetText(Localised::Of("ROUND [NUMBER]", roundNumber + 1));
  arenaText->SetText(ArenaTexts::BonusLines(round));
  banner->SetActive(true);
  bannerCollection->Show(round);
  After(BattlePace::signDrops, [this] {
    if (bannerCollection->object().ActiveSelf()) Sounds::Play("Hit", 0.4f);
  });
  auto& group = banner->GetOrAdd<CanvasGroup>();
  group.opacity = 0;
  const Movement& movement = MovementOf(round.albumKey);
  const Vec2 screen = object().rect.Size();
  banner->rect.SetAnchoredPosition({movement.from.x * screen.x, movement.from.y * screen.y});
  banner->rect.SetAngle(movement.turn);
  banner->rect.SetScale(movement.scale);
  sparks->SetSprite(movement.spark);
  sparks->startColor = AlbumsData::ColourOf(round.albumKey, AlbumsData::Shade::Light);
  sparks->direction = movement.direction;
  sparks->gravity = {0, movement.gravity};
  sparks->Play();
  arenaZoom->Restart();
  if (movement.shake > 0)
    Shake(currentArena, Property::AnchoredPosition, {movement.shake, movement.shake, 0}, 0.8, 20);
  Sounds::Play("Swish");
  TweenTo(group, Property::Opacity, 1, BattlePace::bannerFlight);
  TweenTo(banner, Property::AnchoredPosition, Vec2{}, BattlePace::bannerFlight).Ease(movement.easing);
  TweenTo(banner, Property::Rotation, 0, BattlePace::bannerFlight);
  TweenTo(banner, Property::Scale, 1, BattlePace::bannerFlight).Ease(movement.easing);
  co_await Seconds(BattlePace::bannerFlight + BattlePace::roundIntro);
}

Routine IntroTransitionController::TakeBannerAway(std::string albumKey) {
  const Movement& movement = MovementOf(albumKey);
  const Vec2 screen = object().rect.Size();
  const Vec2 away{movement.to.x * screen.x, movement.to.y * screen.y};
  TweenTo(banner->GetOrAdd<CanvasGroup>(), Property::Opacity, 0, BattlePace::bannerFlight);
  TweenTo(banner, Property::AnchoredPosition, away, BattlePace::bannerFlight).Ease(Easing::InBack);
  co_await Seconds(BattlePace::bannerFlight);
  banner->SetActive(false);
}
