#pragma once
#include "engine/draw/Texture.h"

// Blurs an opaque or premultiplied picture in place; three box passes come close to a Gaussian.
void BlurPicture(Texture& picture, float radius);
