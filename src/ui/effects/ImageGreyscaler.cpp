/*
 * Switches a grey value on or off in the materials of the graphics below its object.
 */
#include "ui/effects/ImageGreyscaler.h"

#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Graphic.h"

namespace {
Registered<ImageGreyscaler> registered;
}

void ImageGreyscaler::Set(bool on) {
  for (Graphic* graphic : object().GetAllInChildren<Graphic>()) {
    // When switching off, a graphic without a material has nothing to undo and is skipped.
    if (on || graphic->material) graphic->SetMaterial("_GreyScale", on ? 1.0f : 0.0f);
  }
}
