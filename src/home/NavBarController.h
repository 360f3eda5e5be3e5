#pragma once
#include "engine/core/Object.h"

class Text;

// A bar for screens that lead everywhere: the player with the way to the next level, and the balances.
class NavBarController : public Component {
 public:
  // Fills the bar to the profile's percentage and writes its texts.
  void SetXPValue();

  void Bind(Binder& bind) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<Text> nicknameLabel, levelLabel, xpLabel;
  Ref<Object> xpFill;
  void ShowPlayer();
};
