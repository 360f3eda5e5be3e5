#include "matches/SearchRankView.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/leagues/LeagueRequests.h"
#include "matches/leagues/LeagueShields.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<SearchRankView> registered;
}

void SearchRankView::Bind(Binder& bind) {
  bind("spinner", spinner)("rankView", rankView)("leagueRankImage", leagueRankImage);
  bind("shieldsContainer", shieldsContainer)("rankLabel", rankLabel)("rankNameLabel", rankNameLabel);
  bind("dragonCountContainer", dragonCountContainer)("totalCountLabel", totalCountLabel);
}

void SearchRankView::Show(bool isLeague) {
  const Customer& player = *Customer::Instance();
  const LeagueProgress& league = Customer::Instance()->Get<LeagueProgress>();
  const bool hasTier = isLeague && league.currentTier;
  spinner->SetActive(!hasTier);
  rankView->SetActive(hasTier);
  if (!hasTier) return;
  const LeagueStatusTier& tier = *league.currentTier;
  rankLabel->SetText(Localised::Of("RANK [NUMBER]", tier.tier));
  rankNameLabel->SetText(tier.tierName);
  // There is nothing above the top tier: points are counted there.
  const bool isTop = tier.tier == 1 || !league.nextTier;
  shieldsContainer->object().SetActive(!isTop);
  dragonCountContainer->SetActive(isTop);
  const int64_t won = player.currentScore - tier.thresholdScore;
  if (isTop) {
    totalCountLabel->SetText(fmt::format("+{}", won));
  } else {
    shieldsContainer->Show(won, league.nextTier->thresholdScore - tier.thresholdScore);
  }
  rankView->rect.SetScale(0);
  ImageManager::LoadImageForKey(tier.Asset("circle"), leagueRankImage, [this](const TexturePtr&) {
    TweenTo(rankView, Property::Scale, 1, 0.5).Ease(Easing::OutBack);
  });
}

void SearchRankView::Hide() { TweenTo(object(), Property::Scale, 0, 0.3).Ease(Easing::InBack); }
