#pragma once
#include <span>

#include "engine/core/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Particles.h"
#include "engine/ui/ThemeColour.h"

// Flies from the card whose ability acts to what it acts on, which reacts when it arrives. It follows a
// target that moves, and is gone after its flight or with the card that it came from.
class VFXArrowTarget : public Component {
 public:
  struct Look {
    const char* name;
    const char* picture;  // pointing up
    ThemeColour colour;
    float sparks;  // that it leaves behind, a second
    bool hasShadow;
  };
  static std::span<const Look> Looks();

  // Without visual effects it arrives at once.
  static void Fly(std::string_view look, Object& origin, Object& target, std::function<void()> impact = {});

  void SetArrowColor(const Color& colour) { arrowHeadImage->color = colour; }

  void Bind(Binder& bind) override;
  void Update() override;

 private:
  Ref<Object> head, target;
  Ref<Image> arrowHeadImage, arrowHeadDropShadow, targetParticles;
  Ref<Particles> trail;
  Vec2 targetPos;  // from where it began
  float animProgress = 0;
  std::function<void()> impact;

  void Place();
  void PlaceDropShadow(float height);
  void AnimationImpact();
};
