#pragma once
#include <functional>

#include "engine/core/Object.h"

class Canvas;
class DragRotator;

// Turns a card between its front and its back.
//
//   view.flippableObject->Flip();                       // to the other side
//   view.flippableObject->FlipToFront();                // reveals it
//   view.flippableObject->SetVisibleFace(false);        // face down at once
//
// Disabled, it doesn't turn.
class FlippableObject : public Component {
 public:
  using Completion = std::function<void(bool)>;

  Ref<Object> frontObject, backObject;
  bool frontFacing = true;  // the side it rests on
  bool flipping = false;
  bool visible = true;  // the front can be seen, or will be when the flip has ended
  float flipTime = 0.5f;
  float rise = 0.12f;  // how much larger it is when it stands on edge, as if it came nearer
  Ref<DragRotator> dragRotator;

  void Reset() { SetVisibleFace(true); }
  virtual void SetVisibleFace(bool front);
  void Flip(Completion completion = {});
  void FlipToFront();
  void FlipToBack();

  void Bind(Binder& bind) override;
  void Update() override;

 private:
  Ref<Canvas> frontCanvas;
  Completion flipCompletion;
  float t = 0;

  void ResetPosition();
  void ShowSides(bool front);
};
