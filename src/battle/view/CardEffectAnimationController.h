#pragma once
#include "engine/core/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

// Announces a change beside the number that it changes: +3. Changes that come almost together are one.
class CardEffectAnimationController : public Component {
 public:
  void PlayEffect(int value);

  void Bind(Binder& bind) override;
  void OnEnable() override { ResetUI(); }

 protected:
  static constexpr double summed = 0.3;  // seconds from the first change of a run

  Ref<Text> effectLabel;
  double lastTriggeredTime = -1;
  int totalBoost = 0;
  bool positiveRed = false;  // a rise is bad: of a cost

  virtual void Show(const std::string& words, bool bad);
  virtual void ResetUI();

 private:
  std::string icon;
  Tween showing;
};

// The same for a side's counters, which also tell what comes each turn, and of limits.
class PlayerEffectAnimationController : public CardEffectAnimationController {
 public:
  using CardEffectAnimationController::PlayEffect;
  void PlayEffect(int value, bool perTurn);
  void PlayCapEffect(const std::string& textToDisplay) {
    CardEffectAnimationController::Show(textToDisplay, true);
  }

  void Bind(Binder& bind) override;

 protected:
  void Show(const std::string& words, bool bad) override;
  void ResetUI() override;

 private:
  Ref<Image> arrowCircle;
  bool currentPerTurn = false;
};
