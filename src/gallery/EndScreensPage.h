#pragma once
#include "battle/engine/records/GameStaticData.h"
#include "engine/core/Object.h"

// Shows the end of every kind of match, with what the backend really answers: ./play --scene EndScreens
class EndScreensPage : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  struct Match {
    const char* name;
    GameStaticData::GameType type;
    bool won;
    GameOutcome::WinCondition condition = GameOutcome::WinCondition::STANDARD;
    GameStaticData::GameEndState endState = GameStaticData::GameEndState::DEFAULT;
    std::vector<int> leads = {};  // of the rounds
  };
  static const std::vector<Match>& Matches();

  Ref<Object> names;

  Routine End(const Match& match);
};
