#include "gallery/BattleEffectsPage.h"

#include "account/Customer.h"
#include "battle/view/ComboView.h"
#include "battle/view/GameCardManagerView.h"
#include "battle/view/effects/AlbumAttacks.h"
#include "battle/view/effects/ArenaDressing.h"
#include "battle/view/effects/ArenaWindTweens.h"
#include "battle/view/effects/BattleEffect.h"
#include "battle/view/effects/CameraShakeEffect.h"
#include "battle/view/effects/CardAnimation.h"
#include "battle/view/effects/CardTint.h"
#include "battle/view/effects/GameAgentOriginView.h"
#include "battle/view/effects/ReticleAnimation.h"
#include "battle/view/effects/UICameraZoom.h"
#include "battle/view/effects/VFXArrowTarget.h"
#include "battle/view/effects/VFXEnergyOrb.h"
#include "battle/view/effects/VFXPowerRing.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"

namespace {
Registered<BattleEffectsPage> registered;

// Short enough for a button.
std::string Short(std::string name) {
  for (const std::string_view part : {"VFX_", "VFX", "WithIcon", "PowerRing", "Ring", "Version"})
    if (const size_t place = name.find(part); place != std::string::npos) name.erase(place, part.size());
  return name;
}

Ability Of(AbilityEffectEnum kind) {
  Ability ability;
  ability.abilityEffect = kind;
  return ability;
}
}  // namespace

void BattleEffectsPage::Bind(Binder& bind) {
  bind("source", source)("target", target)("names", names)("beams", beams);
}

void BattleEffectsPage::Start() {
  Lay(*source, "TYRANNOSAURUS");
  Lay(*target, "CLOWNFISH");
  for (const BattleEffect::Look& look : BattleEffect::Looks())
    Offer(look.name, [this, &look] { target->PlayEffect(look.name); });
  Offer("combo", [this] {
    const RWCardModel& model = *target->gameCard->cardModel;
    StartRoutine(object().GetInChildren<ComboView>()->Play(true, *model.comboTrigger, model.comboName));
  });
  for (const char* album : {"LOL", "SEA", "SPA", "PAL", "GEO", "SCI", "TECH", "ARTS", "EXP"})
    Offer(fmt::format("bonus {}", album),
          [this, album] { target->arenaBonus->SetCollectionBoost(album, 10); });
  Offer("good beam", [this] { ShowBeam(true); });
  Offer("bad beam", [this] { ShowBeam(false); });
  OfferFlights();
  OfferCardEffects();
  OfferMovements();
  Offer("effects on/off", [] { Customer::Instance()->vfxEnabled ^= true; });
}

void BattleEffectsPage::Lay(GameCardManagerView& view, const std::string& code) {
  GameCard& card = match.CreateCard(code);
  card.position = CardPosition::IN_PLAY;
  card.isFaceUp = true;
  view.Show(card);
}

void BattleEffectsPage::Offer(const std::string& name, std::function<void()> play) {
  Object& button = Templates::Create("Battle/CheatButton", *names);
  button.name = name;
  button.Child("label")->Get<Text>()->SetText(name);
  button.Get<Button>()->clicked.Add(this, std::move(play));
}

void BattleEffectsPage::OfferFlights() {
  for (const VFXPowerRing::Look& look : VFXPowerRing::Looks())
    Offer("ring " + Short(look.name), [this, &look] {
      VFXPowerRing::Play(look.name, *target->effectLayer, nullptr, 1,
                         &target->card->overlay->powerText->object());
    });
  Offer("ring SEA", [this] {
    auto& ring = Templates::Create<VFXPowerRing>("Game/VFXPowerRing", *target->effectLayer);
    ring.SetLook(VFXPowerRing::Looks().back());
    ring.BeginAnimation(AlbumsData::Album::Oceans, 1.5);
  });
  for (const VFXArrowTarget::Look& look : VFXArrowTarget::Looks())
    Offer(Short(look.name), [this, &look] {
      VFXArrowTarget::Fly(look.name, *source->effectLayer, target->object(), [this] {
        CardAnimation::Play("Game/VFXCardShatter", *target->effectLayer);
        target->ShowBoostAfterDelay(-5, true, 0);
      });
    });
  Offer("orb", [this] { VFXEnergyOrb::Fly(*source->effectLayer, target->object(), false); });
  Offer("bubble", [this] { VFXEnergyOrb::Fly(*source->effectLayer, target->object(), true); });
  for (const CardTint::Look& look : CardTint::Looks())
    Offer(Short(look.name), [this, &look] { CardTint::Play(look.name, *target->effectLayer, "SEA", 10); });
  for (const float boost : {25.0f, 50.0f})
    Offer(fmt::format("boost {}", boost),
          [this, boost] { CardTint::Play("VFX_TestBoost", *target->effectLayer, "SEA", boost); });
  for (const VFX_BaseLaserLine::Look& look : VFX_BaseLaserLine::Looks())
    Offer(fmt::format("line {}", look.name), [this, &look] {
      auto& line = Templates::Create<VFX_BaseLaserLine>("Game/VFX_ColorTintLine", beams->object());
      line.SetMaterials(look.name);
      line.SetWillDestroyAfterTransitionOut();
      line.UpdateStartAndEndPositionEveryFrameFromGameObjects(source->object(), target->object());
      line.AnimateLaserInAndOut();
    });
  Offer("fading line", [this] {
    auto& line = Templates::Create<VFX_BaseLaserLine>("Game/VFX_ColorTintLine", beams->object());
    line.SetMaterials("neutral");
    line.SetWillDestroyAfterTransitionOut();
    line.UpdateStartAndEndPositionEveryFrameFromGameObjects(source->object(), target->object());
    line.FadeLaserInAndOut();
  });
}

void BattleEffectsPage::OfferCardEffects() {
  for (const auto& [name, layout] : {std::pair("heal", "Game/VFXCardHealV2"),
                                     {"shatter", "Game/VFXCardShatter"},
                                     {"sweep", "Game/VFXCardSweepRectTransform"},
                                     {"plain heal", "Game/VFXCardHeal"},
                                     {"plain sweep", "Game/VFXCardSweep"}})
    Offer(name, [this, layout] { CardAnimation::Play(layout, *target->effectLayer); });
  for (const char* album : {"LOL", "SEA", "SCI", "SPA", "PAL", "ARTS", "EXP"})
    Offer(fmt::format("attack {}", album),
          [this, album] { AlbumAttacks::Play(album, *target->effectLayer); });
  static const Ability lock = Of(AbilityEffectEnum::LOCK);
  static const Ability burn = Of(AbilityEffectEnum::BURN);
  Offer("locked", [this] { Toggle(lock); });
  Offer("burning", [this] { Toggle(burn); });
  Offer("older burn", [this] {
    target->conditions->burnLayout = "Game/VFX_Burn";
    Toggle(burn);
  });
  Offer("burn damage", [this] { target->conditions->ShowBurnDamage(false); });
  Offer("all burnt", [this] { target->conditions->ShowBurnDamage(true); });
  Offer("ability active", [this] {
    source->ShowActiveOverlay();
    source->HideActiveOverlay(4);
  });
  for (const char* album : {"SPA", "SEA", "ARTS", "PAL", "LOL"})
    Offer(fmt::format("hop {}", album), [this, album] {
      source->hop->InitialiseAnimationTypeFromAlbum(album);
      source->hop->PlayCardHop();
    });
  for (const char* album : {"LOL", "SEA", "PAL", "EXP", "SCI", "ARTS", "SPA"})
    Offer(fmt::format("reticle {}", album), [this, album] {
      object().GetInChildren<ReticleCrosshairController>()->SpawnAndPlayReticle(album, *target->effectLayer,
                                                                                source->object());
    });
}

void BattleEffectsPage::OfferMovements() {
  for (auto* shake : object().GetAllInChildren<BaseCameraShakeEffect>())
    Offer(shake->object().name, [shake] { shake->StartCameraShake(700, 0, true, false, true); });
  Offer("bounces to log",
        [this] { object().GetInChildren<CameraShakeEffectV3>()->shakeGenerator.PrintAllBounces(); });
  Offer("zoom", [this] {
    auto* zoom = object().GetInChildren<UICameraZoom>();
    TweenTo(zoom, &UICameraZoom::zoomAmount, 1, 1).Loops(2, Loop::ThereAndBack);
  });
  auto* arena = object().GetInChildren<ArenaDressing>();
  for (const char* album : {"LOL", "SEA", "SPA", "PAL", "GEO", "SCI", "TECH", "ARTS", "EXP"})
    Offer(fmt::format("arena {}", album), [arena, album] { arena->ChangeArena(album); });
  Offer("attack", [arena] { arena->Attack(180, true); });
  Offer("halloween", [arena] { arena->DressForHalloween(); });
  Offer("wind", [this] { object().GetInChildren<ArenaWindTweens>()->ApplyWind({-2000, -2000, 0}, 0.9f); });
  Offer("gust", [arena] { arena->BlowWind(200); });
}

void BattleEffectsPage::ShowBeam(bool isPositive) {
  beams->TryClearAllSimpleTargetingBeams();
  beams->PlaySimpleTargetingBeamAppearOnly(nullptr, source->object(), target->object(), isPositive, false);
}

void BattleEffectsPage::Toggle(const Ability& ability) {
  auto& effects = target->gameCard->effects;
  if (std::erase_if(effects, [&](const AbilityEffect& effect) { return effect.ability == &ability; }) == 0)
    effects.emplace_back(*source->gameCard, ability, 5);
}
