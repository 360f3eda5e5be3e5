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
}

void IntroTransitionController::Bind(Binder& bind) {
  bind("currentArena", currentArena)("nextArena", nextArena)("banner", banner)("bannerPanel", bannerPanel);
  bind("albumIcon", albumIcon)("roundText", roundText)("arenaText", arenaText);
}

void IntroTransitionController::ChangeScenery(const std::string& albumKey) {
  if (albumKey == std::exchange(shownAlbum, albumKey)) return;
  nextArena->SetSprite("Game/Arenas/" + albumKey);
  nextArena->color.a = 0;
  nextArena->object().SetActive(true);
  TweenTo(*nextArena, Property::Opacity, 1, BattlePace::changeScenery).OnComplete([this] {
    currentArena->SetSprite(nextArena->SpriteName());
    nextArena->object().SetActive(false);
  });
}

Routine IntroTransitionController::AnimateArenaIntroTransition(RoundLozenge round, int roundNumber) {
  ChangeScenery(round.albumKey);
  albumIcon->SetSprite("Icons/Album" + round.albumKey);
  bannerPanel->SetFill(Fill::Horizontal(AlbumsData::ColourOf(round.albumKey, AlbumsData::Shade::Deep),
                                        AlbumsData::ColourOf(round.albumKey)));
  roundText->SetText(Localised::Of("ROUND [NUMBER]", roundNumber + 1));
  arenaText->SetText(ArenaTexts::BonusLines(round));
  banner->SetActive(true);
  auto& group = banner->GetOrAdd<CanvasGroup>();
  group.opacity = 0;
  const float width = object().rect.Width();
  banner->rect.SetAnchoredPosition({-width, 0});
  Sounds::Play("Swish");
  TweenTo(group, Property::Opacity, 1, BattlePace::bannerFlight);
  TweenTo(banner, Property::AnchoredX, 0, BattlePace::bannerFlight).Ease(Easing::OutBack);
  co_await Seconds(BattlePace::bannerFlight + BattlePace::roundIntro);
  TweenTo(group, Property::Opacity, 0, BattlePace::bannerFlight);
  TweenTo(banner, Property::AnchoredX, width, BattlePace::bannerFlight).Ease(Easing::InBack);
  co_await Seconds(BattlePace::bannerFlight);
  banner->SetActive(false);
}
