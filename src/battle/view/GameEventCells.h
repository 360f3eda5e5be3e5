#pragma once
#include "battle/engine/records/PlayerData.h"
#include "battle/engine/rules/GameEvent.h"
#include "cards/views/CardManagerView.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"

// The rows of the match history: a finished turn, the result of a round, and the running turn.

class GameTurnCellView : public CellView {
 public:
  static constexpr float height = 640;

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

class GameRoundEndCellView : public CellView {
 public:
  static constexpr float height = 225;

  void SetData(const GameEvent& event, const PlayerData& player, const PlayerData& opponent);
  void Bind(Binder& bind) override;

 private:
  struct SideParts {
    Ref<Object> avatar, won, cup;
    Ref<Text> score;
    std::string shown;  // whose picture

    void Show(const PlayerData& data, int points, bool hasWon);
  };
  SideParts player, opponent;
  Ref<Text> roundTitle;
};

class GameTurnInProgressCellView : public CellView {
 public:
  static constexpr float height = 148;

  void SetData(const GameEvent& event, int numberOfTurns);
  void Bind(Binder& bind) override;

 private:
  Ref<Text> roundLabel, turnLabel;
  Ref<Image> turnInProgressImage;
  Ref<Object> suddenDeath;
};
