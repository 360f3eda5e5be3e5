#pragma once
#include "cards/views/CardFace.h"
#include "cards/views/RarityEffectController.h"
#include "engine/ui/Pointer.h"

// A card that turns over when it is touched.
class CardManager3D : public Component, public ClickHandler {
 public:
  bool frontFacing = true, flipping = false;
  Ref<CardFace> frontFace, backFace;

  void OnPointerClick(Pointer&) override { FlipCard(); }
  virtual void FlipCard();
  virtual void EndFlipCallback() { flipping = false; }

  void Bind(Binder& bind) override;
  void Update() override;
};

// Also lights the card's glow again when its front is back.
class CardManager3DFlipAndEnableVFXObjects : public CardManager3D {
 public:
  Ref<RarityEffectController> rarityEffect;

  void EndFlipCallback() override;
  void ShowVFXObjects() { rarityEffect->RestoreGlow(); }

  void Awake() override { rarityEffect = object().GetInChildren<RarityEffectController>(); }
};
