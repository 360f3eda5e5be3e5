#pragma once
#include <span>

#include "engine/core/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Particles.h"
#include "engine/ui/ThemeColour.h"
#include "ui/effects/AlbumsData.h"

class GameAgent;

// Marks a change of a number: of a card's power or energy, or of a side's counter. It pops up, bursts, and
// its icon flies to the number; the ring of a loss shatters. Gone by itself. Its kinds are entries of a
// table.
class VFXPowerRing : public Component {
 public:
  enum class PowerEnergyRingType { Power, Energy };
  struct Look {
    const char* name;
    PowerEnergyRingType ringType;
    ThemeColour colour;
    ThemeColour rim;        // tells whose doing it is
    bool shatters;          // else it shrinks away
    bool ignoresBaseScale;  // in an album's colours
  };
  static std::span<const Look> Looks();
  static const char* LookFor(bool isPower, bool isPositive, bool isOpponents);  // whose doing it is

  // A second change by the same cause shows in the ring that is there already, and rings of others make room.
  // Without visual effects there is none.
  static void Play(std::string_view look, Object& parent, const GameAgent* origin, float baseScale,
                   Object* iconMovementTarget = nullptr);

  void SetLook(const Look& newLook);
  void SetBaseScale(float newScale) { baseScale = newScale; }
  // Speeds are the seconds that the whole takes.
  void BeginAnimation(AlbumsData::Album album, double animationSpeed);
  void BeginAnimation(double animationSpeed) { BeginAnimationForCard(nullptr, animationSpeed); }
  void BeginAnimationForCard(Object* iconMovementTarget, double animationSpeed);
  void QuickFadeOut();

  void Bind(Binder& bind) override;

 private:
  Ref<Object> ring, powerIcon;
  Ref<Panel> ringGraphic, rim;
  Ref<CanvasGroup> canvasGroup;  // of the ring and its icon
  Ref<Particles> emitParticles;
  std::vector<Ref<Image>> shatterPieces;
  const Look* look = nullptr;
  const GameAgent* originAgent = nullptr;
  Ref<Object> iconTarget;
  float baseScale = 1;
  bool isLeaving = false;

  static bool IsSameOriginUnder(const Object& parent, const Look& look, const GameAgent* origin);
  void Recolour(const Color& colour);
  void Grow(float scale, double animationSpeed, double delay);
  void Burst(double seconds);
  void Shatter(double seconds, double delay);
};
