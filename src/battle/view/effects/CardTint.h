#pragma once
#include <span>

#include "engine/core/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ThemeColour.h"
#include "ui/effects/ParticleHandler.h"

// Arrows that run up or down a card while something strengthens or weakens it, with more around them the
// more it is. Its kinds are entries of a table.
class CardTint : public BaseParticleHandler {
 public:
  struct Look {
    const char* name;
    ThemeColour colour;  // none: that of the card's album
    float speed;         // of the arrows, in their distances a second; upwards
    double duration;
    float tint;         // of the whole card, as a part of the arrows' opacity
    bool hasIntensity;  // and sounds
  };
  static std::span<const Look> Looks();

  // Takes the place of one that plays there. Without visual effects there is none.
  static void Play(std::string_view look, Object& layer, const std::string& albumCode = "",
                   float boostValue = 0);

  void Bind(Binder& bind) override;

 private:
  Ref<Image> arrowImage;
  Ref<Panel> tintImage;
  Ref<Particles> orbit1, orbit2, edgeGlow;

  void SetIntensity(float boostValue);
  void PlayEffect(const Look& look, const Color& colour);
};
