#pragma once
#include "engine/core/Tween.h"
#include "engine/ui/Canvas.h"
#include "ui/effects/ImageFills.h"
#include "ui/effects/ParticleHandler.h"

// The border round a card whose ability acts, in its album's colour: it runs up both sides and then pulses.
class VFXAbilityActive : public ParticleHandler {
 public:
  using ParticleHandler::Recolour;
  void Recolour(const Color& colour) override;
  void SetAlpha(float alpha) override;
  Tween UnmaskBorder();  // pulses when it has ended
  void PulseBorderAlpha();
  void ScaleUpParticles(float scaleFactor, double animationTime);  // while the card is lifted
  void ScaleDownParticles(double animationTime) { ScaleUpParticles(1, animationTime); }
  void SetDarkenedState(bool isDarkened);  // with the card below it

  void Bind(Binder& bind) override;
  void OnDisable() override;

 private:
  std::vector<Ref<ImageFillChain>> sides;  // each runs from the middle of the foot to that of the top
  Ref<CanvasGroup> border;                 // pulses
  float fadeMinimumAlpha = 0.5f;
  Easing unmaskEase = Easing::InOutSine;
  Color activeColor = Color::White();
  bool darkened = false;

  void Paint(const Color& colour);
  template <class Change>
  void ForEachImage(Change change);
};
