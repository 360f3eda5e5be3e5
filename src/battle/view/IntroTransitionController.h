#pragma once
#include "battle/view/FeaturedCollectionView.h"
#include "engine/ui/Particles.h"
#include "engine/ui/TweenPlayer.h"

// Takes the battle into a round's arena: its scenery comes up behind the table while a banner names the round
// and what the arena gives.
class IntroTransitionController : public Component {
 public:
  Routine ShowBanner(RoundLozenge round, int roundNumber);  // until it has been read
  Routine TakeBannerAway(std::string albumKey);

  void HideBanner() { banner->SetActive(false); }
  void ChangeScenery(const std::string& albumKey);

  void Bind(Binder& bind) override;

 private:
  Ref<Image> genericBg;  // until the first arena
  Ref<Image> currentArena, nextArena;
  Ref<Object> curtain, stage;  // the next arena is seen where the curtain is open
  std::vector<Ref<Panel>> curtainEdges;
  Ref<TweenPlayer> arenaZoom;
  Ref<Object> banner;
  Ref<Panel> bannerPanel;
  Ref<Image> albumIcon;
  Ref<FeaturedCollectionView> bannerCollection;
  Ref<Text> roundText, arenaText;
  Ref<Particles> sparks;
  std::string shownAlbum;

  void FadeOutAndRemoveGenericBackground();
};
