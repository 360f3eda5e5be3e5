#pragma once
#include "battle/engine/records/PlayerData.h"
#include "battle/engine/rules/MatchState.h"
#include "battle/view/CellAlignment.h"
#include "cards/views/CardManagerView.h"
#include "engine/ui/Text.h"
#include "ui/navigation/BluePrintSlideViewController.h"

// The match turn by turn, newest first, in a panel that slides in.
class GameHistoryScroller : public BluePrintSlideViewController, public ListSource {
 public:
  Event<const GameCard&> cardPressed;  // of a finished turn

  void ShowPlayer(const std::string& nickname, const PlayerData& data) { player.Show(nickname, data); }
  void ShowOpponent(const PlayerData& data) { opponent.Show(data.nickname, data); }
  void LoadData(const MatchState& itsMatch);

  int GetNumberOfCells(ListView&) override { return count; }
  float GetCellViewSize(ListView&, int) override { return 640; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;

 private:
  Ref<ListView> scroller;
  struct Header {
    Ref<Object> avatar;
    Ref<Text> name, rank, stats;
    void Show(const std::string& nickname, const PlayerData& data);
  };
  Header player, opponent;
  std::vector<Ref<Object>> roundButtons;
  const MatchState* match = nullptr;
  int count = 0;  // of its entries, when they were loaded

  const GameEvent& EventAt(int dataIndex) const { return match->gameHistory[count - 1 - dataIndex]; }
  void GoTo(int round);
};

class GameTurnCellView : public CellView {
 public:
  void SetData(const GameEvent& event, Event<const GameCard&>& cardPressed);
  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  struct SideParts {
    std::vector<Ref<CardManagerView>> cards;
    Ref<Text> power, details;
    Ref<Object> note;
  };
  SideParts player, opponent;
  Ref<Text> roundLabel;
  std::map<const CardManagerView*, std::shared_ptr<GameCard>> shown;
  Event<const GameCard&>* pressed = nullptr;

  void ShowSide(SideParts& side, const GameEvent& event, bool opponents);
  void CardPressed(const Object& sender);
};
