#pragma once
#include "engine/ui/DrawOrder.h"

// Keeps its object, with all below it, as one picture: drawn anew only when something in it looks different,
// and moved, scaled, turned and faded as a whole. Its material and colour are those of the whole picture: a
// card burns away in one piece. For what is made of many layers and moves often.
class Snapshot : public Graphic {
 public:
  Snapshot();

  // Reads what is below it; `pixels` are the screen's for one unit.
  void Read(float pixels);
  Object* ObjectAt(Vec2 place) const;  // y down from the pivot

  // Something in it moves all the time: then its parts are drawn each in its place, as if it weren't there,
  // and only what moves is drawn anew.
  bool Restless() const { return unrest > atRest && !order.Layered(); }

  // It is more than what lies below it; if not, a snapshot round this one needs no picture in between.
  bool ChangesPicture() const { return material || color != Color::White(); }

  void Draw(DrawContext& context) override;
  void OnDisable() override;
  Rect DrawnArea() const override { return drawn; }
  void Bind(Binder& bind) override;

 private:
  void LookForRest();
  bool WasSeenInAnother() const;

  DrawOrder order;
  DisplayList list;
  float scale = 0, scaleBefore = 0;  // pixels of the picture for one unit
  int rests = 0;                     // frames in the same size
  Vec2 corner;                       // of the object's rectangle, whole pixels in the picture
  Rect drawn;
  TexturePtr picture;  // the one shown last, of `pictured`
  Rect pictured;
  float picturedScale = 0;
  uint64_t picturedParts = 0;
  bool isCoarse = false;          // some part of it was, when it was drawn
  bool waits = false;             // for its first picture, in view of the player
  std::optional<double> arrived;  // that one then fades in

  static constexpr int atRest = 12;
  int unrest = 0;         // grows with each new picture
  uint64_t lastLook = 0;  // what it looked like while it was restless
};
