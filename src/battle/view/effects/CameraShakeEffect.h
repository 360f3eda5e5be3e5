#pragma once
#include "battle/view/effects/CameraShakeEffectTweenSequenceGenerator.h"
#include "engine/ui/Clips.h"

// Lets a large score be felt: the screen jolts. What it moves stands in the layout.
//
//   <Object id="cameraShake" components="CameraShakeEffectV3" containers="scenery, table"/>
class BaseCameraShakeEffect : public Component {
 public:
  enum class ShakeEffectType { TurnPower, AllArrowAbilities, PowerArrowAbilitiesOnly };

  ShakeEffectType shakeType = ShakeEffectType::TurnPower;  // what it reacts to
  std::vector<Ref<Object>> containersToShake;

  void StartCameraShake(float score, double delay, bool isGameMasterVersion, bool isPowerArrow,
                        bool isFromPlayer);

  void Bind(Binder& bind) override;
  void Start() override;

 protected:
  float minScoreThreshold = 150, maxScoreThreshold = 750;

  virtual void SetThresholdsBasedOnType(bool isPowerArrow);
  float Influence(float score) const;  // 0 to 1
  // Returns for how many seconds no other shake may begin.
  virtual double Shake(float score, double delay, bool isFromPlayer) = 0;

 private:
  std::vector<std::string> containers;
  double shakeCoolDownTimer = 0;
};

// The battle's: ever smaller bounces, upwards first for the player and downwards for the opponent.
class CameraShakeEffectV3 : public BaseCameraShakeEffect {
 public:
  CameraShakeEffectTweenSequenceGenerator shakeGenerator;

 protected:
  double Shake(float score, double delay, bool isFromPlayer) override;
};

// A plain one, in all directions alike.
class CameraShakeEffect : public BaseCameraShakeEffect {
 protected:
  double Shake(float score, double delay, bool isFromPlayer) override;
};

// Leaves the movement to the Clips beside it: the parameter "ShakeBlend" is its strength, the trigger "Shake"
// begins it.
class AnimatorCameraShakeEffect : public BaseCameraShakeEffect {
 protected:
  void SetThresholdsBasedOnType(bool) override {}
  double Shake(float score, double delay, bool isFromPlayer) override;
};
