#pragma once
#include "engine/ui/ListView.h"
#include "gallery/SilentMatch.h"
#include "matches/leagues/LeaderboardRequests.h"

class AbilityScroller;
class CardManagerView;
class CorneredTugOfWar;
class LoadedList;

// Pieces of battles and leagues that no screen has a place for.
class BattlePiecesPage : public Component, public ListSource {
 public:
  int GetNumberOfCells(ListView&) override { return static_cast<int>(players.size()); }
  float GetCellViewSize(ListView&, int) override { return 186; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  SilentMatch match;
  Ref<CardManagerView> playersCard, opponentsCard;
  Ref<AbilityScroller> effects, olderEffects;
  Ref<CorneredTugOfWar> tugOfWar;
  Ref<LoadedList> ratings;
  std::vector<RWLeaderboardEntry> players;
  int lead = 0;

  void ShowEffects();
  void LeadPressed();
  void SearchPressed();
};
