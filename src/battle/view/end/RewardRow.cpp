#include "battle/view/end/RewardRow.h"

#include "app/Localised.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/audio/Sounds.h"

namespace {
Registered<RewardRow> registered;
}

void RewardRow::Bind(Binder& bind) {
  bind("gainedLabel", gainedLabel)("progressLabel", progressLabel)("capLabel", capLabel);
  bind("progressBar", progressBar)("progressFill", progressFill)("tooltip", tooltip);
  bind.Action("ToggleTooltip", &RewardRow::ToggleTooltip);
}

void RewardRow::Fill(float part) {
  progressFill->rect.SetAnchors({0, 0}, {std::clamp(part, 0.0f, 1.0f), 1});
  progressFill->SetActive(part > 0);
}

void RewardRow::Show(int gained, const std::optional<BattleLimit>& limit, bool capped) {
  amount = gained;
  const bool hasLimit = limit && limit->max > 0;
  progressBar->SetActive(hasLimit || capped);
  gainedLabel->object().SetActive(gained > 0 || !capped);
  capLabel->object().SetActive(gained == 0 && capped);
  if (hasLimit) {
    fullness = static_cast<float>(limit->current) / static_cast<float>(limit->max);
    Fill(fullness - static_cast<float>(gained) / static_cast<float>(limit->max));
    progressLabel->SetText(Localised::Of("DAILY LIMIT - [NUMBER]/[NUMBER]", limit->current, limit->max));
  }
  if (!capped) return;
  fullness = 1;
  progressLabel->SetText(Localised::Of("DAILY LIMIT REACHED"));
}

Routine RewardRow::Play() {
  gainedLabel->CountTo(amount, barAnimationTime);
  if (amount > 0) Sounds::Play("Count");
  const float from = progressFill->rect.AnchorMax().x;
  TweenValue(this, from, fullness, barAnimationTime, [this](float part) { Fill(part); });
  co_await Seconds(barAnimationTime);
}
