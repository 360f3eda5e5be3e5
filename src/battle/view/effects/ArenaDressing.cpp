#include "battle/view/effects/ArenaDressing.h"

#include <chrono>

#include "account/Customer.h"
#include "battle/view/effects/HalloweenDecorations.h"
#include "battle/view/effects/LifeOnLandWindManager.h"
#include "battle/view/effects/ReactionAnimationOnTrigger.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"

namespace {
Registered<ArenaDressing> registered;
constexpr double changeTime = 0.8, attackTime = 0.7;
}  // namespace

void ArenaDressing::Bind(Binder& bind) { bind("props", props)("season", season)("attack", attack); }

void ArenaDressing::Start() {
  if (IsHalloween(world().clock.LocalNow())) DressForHalloween();
}

// The last week of October.
bool ArenaDressing::IsHalloween(int64_t localTime) {
  using namespace std::chrono;
  const year_month_day day(floor<days>(sys_time<milliseconds>(milliseconds(localTime))));
  return day.month() == October && day.day() >= std::chrono::day(25);
}

void ArenaDressing::DressForHalloween() {
  season->DestroyChildren();
  Templates::Create("Battle/Halloween", *season);
}

void ArenaDressing::ChangeArena(const std::string& albumKey) {
  if (albumKey == std::exchange(shownArena, albumKey)) return;
  for (const auto& old : props->Children()) {
    // What comes stands where this one does, and is no attack.
    for (auto* volume : old->GetAllInChildren<TriggerVolume>()) volume->SetEnabled(false);
    TweenTo(old->GetOrAdd<CanvasGroup>(), Property::Opacity, 0, changeTime).OnComplete([old = Ref(*old)] {
      old->Destroy();
    });
  }
  const std::string layout = "Battle/Arenas/" + albumKey;
  if (!Templates::Exists(layout)) return;
  Object& arena = Templates::Create(layout, *props);
  arena.name = albumKey;
  auto& group = arena.GetOrAdd<CanvasGroup>();
  group.opacity = 0;
  TweenTo(group, Property::Opacity, 1, changeTime);
}

void ArenaDressing::Attack(int turnScore, bool isPlayer) {
  if (turnScore <= 0 || !Customer::Instance()->vfxEnabled) return;
  if (auto* spiders = season->GetInChildren<HalloweenSpiderAnimationController>())
    isPlayer ? spiders->ShowLeftSpider() : spiders->ShowRightSpider();
  Object& wave = attack->object();
  KillTweens(wave);
  attack->attackScore = static_cast<float>(turnScore);
  wave.SetActive(true);
  const auto place = [&wave](float y) { wave.rect.SetAnchors({0, y}, {1, y}); };
  place(isPlayer ? 0 : 1);
  TweenValue(wave, isPlayer ? 0.0f : 1, isPlayer ? 1 : 0, attackTime, place)
      .Ease(Easing::Linear)
      .OnComplete([&wave] { wave.SetActive(false); });
}

void ArenaDressing::BlowWind(int windIntensity) {
  auto* wind = object().GetInChildren<LifeOnLandWindManager>();
  if (wind && windIntensity > 0 && Customer::Instance()->vfxEnabled) wind->CreateOpponentWind(windIntensity);
}
