#pragma once
#include "battle/engine/rules/PlayerValues.h"
#include "engine/ui/Image.h"

// Counts the locked cards of a hand: at four they all come free.
class LockCardStatusView : public Component {
 public:
  void UpdateLockStatus(const PlayerValues& playerValues);
  void Break();  // too many were locked: one after the other they come free

  void Bind(Binder& bind) override;

 private:
  Ref<Image> lockIcon;
  std::vector<Ref<Object>> pips, lightOverlays;
  Ref<Object> tooltip;
  int lockedCardsCount = 0;
  size_t lockedIndex = 0;  // the pip of the last one

  void MoveLockTo(size_t pip);
  void ShowTooltip();
};
