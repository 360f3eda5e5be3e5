#pragma once
#include "engine/ui/CellPool.h"

// Below the player's friends: more of them bring rewards. It opens the explanation.
class ReferFriendCell : public CellView {
 public:
  std::function<void()> invites;  // the way on from there

  void Bind(Binder& bind) override;

 private:
  void OpenReferralInfoPrompt();
};
