#pragma once
#include "matches/leagues/LeagueRecords.h"
#include "ui/navigation/TabBarController.h"

class EventFeatureController;
struct GetEventDetailsRequest;
struct LeagueTiersRequest;
class RewardTrack;

// The special event: the event itself, and what its points bring.
class EventsController : public Component, public TabBarDelegate {
 public:
  void TabBarButtonPressed(int tab) override;
  void ReloadData();

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<EventFeatureController> eventView;
  Ref<RewardTrack> rewardsView;
  Ref<Object> loadingSpinner, emptyState, tryAgain;
  bool hasEvent = false;
  int selectedTab = 0;

  void Show(const GetEventDetailsRequest& status, const LeagueTiersRequest& tiers);
};
