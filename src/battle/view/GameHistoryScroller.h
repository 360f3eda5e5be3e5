#pragma once
#include "battle/engine/rules/MatchState.h"
#include "battle/view/GameEventCells.h"
#include "ui/navigation/BluePrintSlideViewController.h"

// The match turn by turn, newest first, in a panel that slides in.
class GameHistoryScroller : public BluePrintSlideViewController, public ListSource {
 public:
  Event<const GameCard&> cardPressed;  // of a finished turn

  void ShowPlayer(const std::string& nickname, const PlayerData& data) { player.Show(nickname, data); }
  void ShowOpponent(const PlayerData& data) { opponent.Show(data.nickname, data); }
  void LoadData(const MatchState& itsMatch);

  int GetNumberOfCells(ListView&) override { return count; }
  float GetCellViewSize(ListView&, int dataIndex) override;
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;

 private:
  Ref<ListView> scroller;
  struct Header {
    Ref<Object> avatar;
    Ref<Text> name, rank, stats;
    PlayerData data;
    void Show(const std::string& nickname, const PlayerData& itsData);
  };
  Header player, opponent;
  std::vector<Ref<Object>> roundButtons;
  const MatchState* match = nullptr;
  int count = 0;  // of its entries, when they were loaded

  const GameEvent& EventAt(int dataIndex) const { return match->gameHistory[count - 1 - dataIndex]; }
  void GoTo(int round);
};
