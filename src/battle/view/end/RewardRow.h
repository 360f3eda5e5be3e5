#pragma once
#include <optional>

#include "battle/requests/BattleResponses.h"
#include "battle/view/NumberLabel.h"

// One kind of reward after a match: how much was gained, and how far the day's limit is used up.
class RewardRow : public Component {
 public:
  void Show(int gained, const std::optional<BattleLimit>& limit, bool capped);
  Routine Play();

  void Bind(Binder& bind) override;

 private:
  static constexpr double barAnimationTime = 0.8;

  Ref<NumberLabel> gainedLabel;
  Ref<Text> progressLabel, capLabel;
  Ref<Object> progressBar, progressFill, tooltip;
  int amount = 0;
  float fullness = 0;  // of the bar, with what was gained

  void Fill(float part);
  void ToggleTooltip() { tooltip->SetActive(!tooltip->ActiveSelf()); }
};
