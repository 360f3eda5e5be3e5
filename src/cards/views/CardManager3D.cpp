#include "cards/views/CardManager3D.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<CardManager3D> registered;
Registered<CardManager3DFlipAndEnableVFXObjects> shining;
}  // namespace

void CardManager3D::Bind(Binder& bind) { bind("frontFaceObject", frontFace)("backFaceObject", backFace); }

void CardManager3D::FlipCard() {
  if (flipping) return;
  flipping = true;
  Vec3 angles = object().rect.LocalRotation().Angles();
  angles.y = frontFacing ? 180 : 0;
  frontFacing = !frontFacing;
  TweenTo(object(), Property::RotationLongWay, angles, 0.3).OnComplete([this] { EndFlipCallback(); });
}

void CardManager3D::Update() {
  const bool front = object().rect.LocalRotation().Angles().y < 90;
  frontFace->object().SetActive(front);
  backFace->object().SetActive(!front);
}

void CardManager3DFlipAndEnableVFXObjects::EndFlipCallback() {
  CardManager3D::EndFlipCallback();
  if (frontFacing) ShowVFXObjects();
}
