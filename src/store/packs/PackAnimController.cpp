#include "store/packs/PackAnimController.h"

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Text.h"
#include "ui/audio/Sounds.h"
#include "ui/effects/StarBurst.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {

Registered<PackAnimController> registered;

const std::vector<const char*> tapHints = {
    "Tap! Tap!",      "Tap now!",       "To tap or not to tap? (Tap!)",
    "Give me a tap!", "Tappity tap!",   "Tap it, you know you want to!",
    "Tap me!",        "Go on, tap me!", "Have you ever tried tapping twice?",
    "Tap to open!"};

}  // namespace

void PackAnimController::Bind(Binder& bind) {
  bind("pack", pack)("packTop", packTop)("packPicture", packPicture)("packTopPicture", packTopPicture);
  bind("startButton", startButton)("tapToOpenHint", tapToOpenHint);
  bind("packLight", packLight)("backing", backing)("promise", promise)("flash", flash);
  bind("packNameLabel", packNameLabel);
  bind.Action("TearOpenPack", &PackAnimController::TearOpenPack);
}

void PackAnimController::SetPicture(const std::string& key, const std::string& name) {
  packNameLabel->SetText(name);
  const auto loaded = [this](const TexturePtr& picture) {
    if (picture) return packTopPicture->SetTexture(picture);
    for (const auto& part : {packPicture, packTopPicture}) part->SetSprite("Packs/Starter");
  };
  if (key.empty()) return loaded(nullptr);
  ImageManager::LoadImageForKey(key, packPicture, loaded);
}

void PackAnimController::SetLight(const Color& colour) {
  packLight->Recolour(colour);
  promise->Recolour(colour);
}

void PackAnimController::Appear(const std::optional<Rect>& place) {
  pack->SetActive(true);
  if (!place) return pack->rect.SetAnchoredPosition({0, object().rect.Height()});
  const Vec2 size = pack->rect.Size();
  pack->rect.SetScale(std::min(place->width / size.x, place->height / size.y));
  pack->rect.SetPosition({place->Center().x, place->Center().y, pack->rect.Position().z});
}

void PackAnimController::StartPackAnimation() {
  Sounds::Play("Swish");
  // Out of its place it rises slowly: the screen that has it there still fades.
  const Easing way = pack->rect.LocalScale().x < 1 ? Easing::InOutQuad : Easing::OutBack;
  Sequence(pack)
      .Append(TweenTo(pack, Property::AnchoredPosition, Vec2{}, 0.7).Ease(way))
      .Join(TweenTo(pack, Property::Scale, 1, 0.7).Ease(way))
      .Call([this] { PauseBeforeOpen(); });
}

void PackAnimController::PauseBeforeOpen() {
  landed = true;
  packNameLabel->object().SetActive(true);
  backing->Play();
  trembling = Sequence(pack)
                  .Append(Shake(pack, Property::Rotation, {0, 0, 5}, 0.5))
                  .Interval(0.9)
                  .Loops(Tween::Endless);
}

void PackAnimController::OfferToOpen() {
  startButton->SetActive(true);
  tapToOpenHint->object().SetActive(true);
  tapToOpenHint->Show(Chance().Pick(tapHints));
  promise->object().SetActive(true);
  promise->Burst();
}

void PackAnimController::TearOpenPack() {
  startButton->SetActive(false);
  tapToOpenHint->object().SetActive(false);
  packNameLabel->object().SetActive(false);
  trembling.Kill();
  backing->Stop();
  promise->FadeOut();
  pack->rect.SetAngle(0);
  Sounds::Play("Pack Open");
  const float lowerEdge = -object().rect.Height() / 2;
  Sequence(pack)
      .Append(TweenTo(pack, Property::Scale, ScaleValue(1.12f, 0.94f), 0.18))
      // Evenly: where the scale stood still for a moment, the pack's picture would be made anew.
      .Append(TweenTo(pack, Property::Scale, 1, 0.16).Ease(Easing::Linear))
      .Join(TweenTo(packTop, Property::AnchoredPosition, Vec2{700, 900}, 0.6).Ease(Easing::OutQuad))
      .Join(TweenTo(packTop, Property::Rotation, -50, 0.6))
      .CallAt(0.18,
              [this] {
                packLight->object().SetActive(true);
                packLight->Burst();
                flash->SetActive(true);
                TweenTo(flash->Get<Image>(), Property::Opacity, 0, 0.35).OnComplete([this] {
                  flash->SetActive(false);
                });
              })
      .Call([this] { packTop->SetActive(false); })
      .Append(TweenTo(pack, Property::AnchoredY, lowerEdge - 60, 0.45).Ease(Easing::InOutQuad))
      .Join(TweenTo(pack, Property::Scale, 0.8f, 0.45))
      .Call([this] {
        packLight->object().SetActive(false);
        packMovedDown();
      });
}

void PackAnimController::Nudge() { Punch(pack, Property::Scale, 0.08f, 0.3, 6); }
