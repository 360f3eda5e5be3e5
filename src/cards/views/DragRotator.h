#pragma once
#include "engine/ui/Pointer.h"

// Tilts a card while it moves, as if it hung from the finger, and wherever a finger leans on it.
class DragRotator : public Component, public PressHandler {
 public:
  // From the card's centre, -1 to 1 each way: the side that goes back. Zero lets go.
  void LeanTo(Vec2 place) { lean = place; }
  // How the card is turned while nothing leans on it: a card that lies face down stays so.
  void RestAt(const Rotation& rotation) { rest = rotation; }
  bool Resting() const { return tilt == Vec2{} && speed == Vec2{}; }

  void OnPointerDown(Pointer& pointer) override;
  void OnPointerUp(Pointer& pointer) override;

  void Bind(Binder& bind) override;
  void OnEnable() override;
  void Update() override;

 private:
  float mostDegrees = 16;
  Rotation rest;
  Vec2 lean, tilt, speed;
  Vec2 lastPlace;

  Vec2 Wanted(float seconds);
  PressHandler* Outer() const;
};
