#pragma once
#include "battle/engine/rules/PlayerValues.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

// Counts the locked cards of a hand: at four they all come free.
class LockCardStatusView : public Component {
 public:
  void UpdateLockStatus(const PlayerValues& playerValues);

  void Bind(Binder& bind) override;

 private:
  Ref<Image> lockIcon;
  Ref<Text> countLabel;
  Ref<Object> tooltip;
  int lockedCardsCount = 0;

  void ShowTooltip();
};
