#pragma once
#include "engine/core/Component.h"
#include "engine/ui/Pointer.h"

class Image;

// A cover that the player rubs away with a finger. Once most of it is gone the rest fades, and the game
// remembers that this player has scratched the card.
class CardScratchInputHandler : public Component, public PressHandler, public DragHandler {
 public:
  int cmid = 0;  // the card's id

  void HideLayer();

  void Bind(Binder& bind) override;
  void OnEnable() override;  // a new cover
  void OnPointerDown(Pointer& pointer) override;
  void OnPointerUp(Pointer& pointer) override;
  void OnDrag(Pointer& pointer) override { UpdateTexture(pointer); }

 private:
  int erSize = 26;  // the finger's radius in pixels of the cover
  bool Drawing = false;
  Vec2 lastPos;
  Ref<Image> image;
  std::shared_ptr<class Texture> cover;

  void UpdateTexture(const Pointer& pointer);
  bool MostIsGone() const;
};
