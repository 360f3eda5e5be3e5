#pragma once
#include "engine/core/Tween.h"
#include "engine/ui/Image.h"
#include "ui/effects/ParticleHandler.h"

// Lets the flames and the smoke over a burning card grow and shrink, by how much of each picture its material
// leaves.
class BurnMaterialAnimationManager : public Component {
 public:
  void RevealBurn();
  void FlareUpBurn();
  void FlareDownBurn();
  void CheckSmolderState();
  void ExtinguishFlamesAndStartSmoke();
  void RemoveSmoke();
  void ExtinguishFlames();
  void SetSmolder() { willSmolderAfterBurn = true; }
  void HideFlamesNow();

  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  static constexpr float hidden = 2;  // of both; at 0 the whole picture is there

  Ref<Image> fireImage, smokeImage;
  float currentFlamesValue = hidden, currentSmokeValue = hidden;
  Tween flames, smoke;
  bool willSmolderAfterBurn = false;
  bool isSmoldering = false;  // the flames have gone out for good

  static void ShowRest(Image& image, float value);  // what the dissolve leaves of it
  Tween FlamesTo(float value, double seconds);
  Tween SmokeTo(float value, double seconds);
  void UpdateFireMaterialProperties();
  void UpdateSmokeMaterialProperties();
};

// The flames over a card that burns. They flare up whenever it loses power, and when all of that is burnt,
// only smoke stays.
class VFXBurnCard : public ParticleHandler {
 public:
  void PlayEffect();
  void RevealEffect() { burnAnimationManager->RevealBurn(); }
  void StopEffect();
  void FlareUpFlamesWhenDamageApplied() { burnAnimationManager->FlareUpBurn(); }
  void SwitchToSmolderingSmoke() { burnAnimationManager->SetSmolder(); }  // after the next flare
  void ExtinguishFlames() { burnAnimationManager->ExtinguishFlames(); }
  void HideEffect() { burnAnimationManager->HideFlamesNow(); }

  void Bind(Binder& bind) override;
  void Update() override;

 private:
  bool isPlaying = false;  // particles that have ended begin again
  Ref<BurnMaterialAnimationManager> burnAnimationManager;
};
