#include "matches/leagues/LeagueCompleteView.h"

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/leagues/LeagueRequests.h"
#include "store/packs/OpenPackData.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<LeagueCompleteView> registered;
}

void LeagueCompleteView::Bind(Binder& bind) {
  bind("reachedImage", leagueRankImage)("reachedLabel", rankLabel)("reachedNameLabel", rankNameLabel);
  bind("winsLabel", winsLabel)("playedLabel", playedLabel)("collectButton", collectButton);
  bind("claimSpinner", claimSpinner);
  bind.Action("CollectRewardsButtonPressed", &LeagueCompleteView::CollectRewardsButtonPressed);
}

void LeagueCompleteView::Show(const LeagueStatusDetail& season) {
  const LeagueStatusTier& reached = *season.unclaimedReward;
  channelId = season.Channel();
  rankLabel->SetText(Localised::Of("RANK [NUMBER]", reached.tier));
  rankNameLabel->SetText(ToUpper(reached.tierName));
  winsLabel->SetText(std::to_string(season.battleWon));
  playedLabel->SetText(std::to_string(season.battleCount));
  ImageManager::LoadImageForKey(reached.Asset("circle"), leagueRankImage);
  collectButton->SetInteractable(true);
  claimSpinner->SetActive(false);
  object().SetActive(true);
}

void LeagueCompleteView::CollectRewardsButtonPressed() {
  collectButton->SetInteractable(false);
  claimSpinner->SetActive(true);
  Send<LeagueClaimRequest>(channelId).Then(this, [this](const auto& request) {
    claimSpinner->SetActive(false);
    collectButton->SetInteractable(true);
    std::vector<OpenPackData::Pack> packs;
    LeagueReward reward;
    if (request->succeeded && !request->answer.empty()) reward = request->answer.front().rewardIssued.reward;
    for (const auto& [model, ids] : reward.pack)
      for (const int64_t id : ids) packs.push_back({.packModelID = model, .id = std::to_string(id)});
    if (packs.empty())
      return CanvasOverlay::ShowErrorMessage(Localised::Of("Error fetching league rewards."));
    object().SetActive(false);
    claimed();
    OpenPackData::Open(packs, reward.source);  // should that fail, they wait on the home screen
  });
}
