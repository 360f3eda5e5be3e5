#pragma once
#include "engine/ui/ListView.h"
#include "matches/leagues/LeagueRecords.h"

class LeagueShields;
class TarvoRawImage;
class Text;

// A page about a way to play: where the player stands in it, or a part of its rules.
class GameModeCell : public CellView {
 public:
  enum class Page { Rank, Rounds, Collections, Power };
  // The season has rules, and for the page with the rank a tier that the player is in.
  void SetData(Page page, const LeagueStatusDetail& season);
  void Bind(Binder& bind) override;

 private:
  Ref<Object> rankContainer, roundsContainer, leagueArenasContainer, energyAndPowerContainer;
  Ref<Object> abilitiesContainer, maxPowerPerTurnRow, arenas;
  Ref<Text> rankLabel, rankNameLabel, scoreLabel, totalCountLabel;
  Ref<Text> roundsValueText, turnsValueText, pointsWinText, pointsLossText, abilitiesText;
  Ref<Text> startingEnergyLabel, minEnergyLabel, maxEnergyLabel, energyPerTurnLabel, maxPowerPerTurnLabel;
  Ref<TarvoRawImage> leagueRankImage;
  Ref<LeagueShields> shieldsContainer;

  void ShowRank(const LeagueStatusDetail& season);
  void ShowRounds(const LeagueRules& rules);
  void ShowCollections(const LeagueRules& rules);
  void ShowPower(const LeagueRules& rules);
};

// The pages side by side. Add it to a PageCarousel.
class GameModePages : public Component, public ListSource {
 public:
  Ref<ListView> scroller;

  void Show(std::vector<GameModeCell::Page> pages, const LeagueStatusDetail& season);

  int GetNumberOfCells(ListView&) override { return static_cast<int>(pages.size()); }
  float GetCellViewSize(ListView& list, int) override { return list.object().rect.Width(); }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;

 private:
  std::vector<GameModeCell::Page> pages;
  LeagueStatusDetail season;
};
