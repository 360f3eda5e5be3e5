#include "matches/leagues/LeagueCompleteView.h"

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/leagues/LeagueRequests.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<LeagueCompleteView> registered;
}

void LeagueCompleteView::Bind(Binder& bind) {
  bind("reachedImage", leagueRankImage)("reachedLabel", rankLabel)("reachedNameLabel", rankNameLabel);
  bind("winsLabel", winsLabel)("playedLabel", playedLabel)("completeNameLabel", leagueNameLabel);
  bind("leagueBackgroundImage", leagueBackgroundImage);
  bind.Action("CollectRewardsButtonPressed", &LeagueCompleteView::CollectRewardsButtonPressed);
}

void LeagueCompleteView::Show(const LeagueStatusDetail& season) {
  const LeagueStatusTier& reached = *season.unclaimedReward;
  channelId = season.Channel();
  rankLabel->SetText(Localised::Of("RANK [NUMBER]", reached.tier));
  rankNameLabel->SetText(reached.tierName);
  leagueNameLabel->SetText(season.attributes.title);
  winsLabel->SetText(std::to_string(season.battleWon));
  playedLabel->SetText(std::to_string(season.battleCount));
  ImageManager::LoadImageForKey(reached.Asset("circle"), leagueRankImage);
  ImageManager::LoadImageForKey(season.attributes.Asset("bgReward"), leagueBackgroundImage);
  object().SetActive(true);
}

void LeagueCompleteView::CollectRewardsButtonPressed() {
  LeagueClaimRequest::ClaimAndOpen(this, channelId, [this](bool) {
    object().SetActive(false);
    claimed();
  });
}
