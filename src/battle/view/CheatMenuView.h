#pragma once
#include <optional>

#include "battle/engine/debug/InGameCheatMenu.h"
#include "engine/core/Object.h"

// The tester's buttons on the battle screen.
class CheatMenuView : public Component {
 public:
  void Offer(GameMaster& gameMaster);
  void Bind(Binder& bind) override;

 private:
  std::optional<InGameCheatMenu> menu;
  Ref<Object> row;

  void Press(size_t index);
  void ShowLabels();
};
