#pragma once
#include <string>

#include "engine/draw/Texture.h"

// A text that cameras read: black on white, with the white edge that they need. Null for one that is too
// long.
//
//   image->SetTexture(QrCode("https://cards.example/open"));
TexturePtr QrCode(const std::string& text, int pixelsOfADot = 8);
// What such a code somewhere in a picture says; empty without one.
std::string ReadQrCode(const Texture& picture);
