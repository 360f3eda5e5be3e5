#pragma once
#include "engine/core/World.h"
#include "engine/draw/DisplayList.h"
#include "engine/draw/InputEvent.h"
#include "engine/ui/DrawOrder.h"
#include "engine/ui/PointerDispatch.h"

// Shows the world and takes what the player does: world.Get<Screen>(). The canvas is 1080 units wide on a
// phone; on wider screens the height of 1920 decides, so that everything fits.
class Screen {
 public:
  static constexpr Vec2 design{1080, 1920};

  Screen();

  void SetPixels(Vec2 size);
  Vec2 Pixels() const { return pixels; }
  float PixelsPerUnit() const { return pixels.x / world.ScreenSize().x; }
  Vec2 ToUnits(Vec2 pixel) const;  // y up, as all objects have it
  Vec2 ToPixels(Vec2 units) const;

  // What the notch and the like take from each side.
  struct Insets {
    float left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const Insets&) const = default;
  };
  Insets SafeInsets() const {  // in units
    return {insets.left, insets.top + strip, insets.right, insets.bottom};
  }
  void SetSafeInsets(const Insets& inPixels);
  Event<> safeInsetsChanged;

  // Both glide, but never under a finger.
  void Raise(float units) { wanted = units; }               // all that is shown, clear of a keyboard
  void KeepStripFree(float units) { wantedStrip = units; }  // above the safe area, for what all screens show

  void Record(DisplayList& list, bool still = false);  // still: a single picture, all sharp at once
  // Pointers, wheel, back key, and what else the device tells the world.
  void Handle(const InputEvent& event);
  Event<const Pointer&> pressed;  // told before the objects under the pointer hear it
  // Keys and typed text, for who has the focus.
  Event<const InputEvent&> keyboard;

  Object* ObjectAt(Vec2 units);                                          // the topmost one that takes touches
  bool Holds(const Object& area) const { return pointers.Holds(area); }  // fingers have something in it
  bool TooEarlyToTap(Vec2 units) const { return pointers.TooEarly(units); }

 private:
  Matrix ToScreen() const;
  void Glide();

  World& world;
  Vec2 pixels;
  Insets insets;
  float raised = 0, wanted = 0, strip = 0, wantedStrip = 0;
  DrawOrder order;
  PointerDispatch pointers{*this};
};
