#include "progression/season/SeasonBar.h"

#include "account/Customer.h"
#include "app/InBackground.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "progression/season/BattlePass.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/widgets/Countdown.h"

namespace {
Registered<SeasonBar> registered;

const TQBattlePass& Season() { return Customer::Instance()->Get<TQBattlePass>(); }

}  // namespace

void SeasonBar::Bind(Binder& bind) {
  bind("pointsLabel", pointsLabel)("bpDateLabel", bpDateLabel);
  bind("battlePassProgressBar", battlePassProgressBar)("nextReward", nextReward);
}

// What is known already is shown at once, so that the bar runs on from there.
void SeasonBar::Start() {
  if (!Customer::Instance()) return;
  battlePassProgressBar->rect.SetAnchors({0, 0}, {0, 1});
  const bool isOn = RemoteConfigVariablesManager::GetBoolVariable("battlePassEnabled");
  Show();
  object().SetActive(isOn || Season().Exists());  // its room is kept until the answer says otherwise
  if (!isOn) return;
  const auto ask = [this] {
    Send<InBackground<BattlePassStatusRequest>>().Then(this, [this](const auto&) {
      object().SetActive(Season().Exists());
      Show();
    });
  };
  ask();
  // The game may have slept through the change.
  bpDateLabel->askNext.Add(this, ask);
  Customer::Instance()->possessionsChanged.Add(this, ask);    // another device may have claimed a reward
  LocalisationManager::Get().languageChanged.Add(this, ask);  // for the names on its screen
}

void SeasonBar::Show() {
  const TQBattlePass& season = Season();
  if (!season.Exists()) return;
  bpDateLabel->To(season.NextChange() / 1000);
  const TrackProgress progress = season.ProgressAt(season.bp);
  pointsLabel->SetText(season.rewards.empty()
                           ? Localised::Of("Coming soon")
                           : Numbers::Grouped(progress.points) +
                                 (progress.atEnd ? "" : "/" + Numbers::Grouped(progress.next)));
  KillTweens(battlePassProgressBar);
  TweenTo(battlePassProgressBar, Property::AnchorMax, Vec2{progress.Fill(), 1}, 0.5);
  const auto next = std::ranges::find(season.rewards, progress.next, &BattlePassReward::threshold_bp);
  nextReward->object().SetActive(next != season.rewards.end());
  if (next != season.rewards.end()) ImageManager::LoadImageForKey(next->img, nextReward);
}
