#pragma once
#include <string_view>

#include "engine/draw/Color.h"
#include "engine/draw/Texture.h"

// The effects that a drawn picture can carry; each is off at its default. Positions are the texture's own,
// from 0 to 1 across the picture.
struct Material {
  float greyscale = 0;            // 1 takes all colour away
  Color tint = Color::Clear();    // mixed in by its alpha; the picture keeps its own outline
  float cutoff = 0;               // dissolves: what the noise has below this is gone; 1 leaves nothing
  TexturePtr noise;               // for the cutoff, its alpha counts; built-in clouds when empty
  Color edge{1, 0.6f, 0.15f, 1};  // glows where the cutoff is eating the picture
  float edgeWidth = 0.08f;
  float shine = -1;  // place of a slanted band of light: 0 enters at the top left, 1 left at the bottom right
  float shineWidth = 0.15f;
  Color shineColor = Color::White(0.6f);
  float mask = 0;  // hides the picture from its right end; 1 hides it all

  // The same by name: "_GreyScale", "_Cutoff", "_EdgeWidth", "_ShineDistance", "_ShineWidth", "_Mask" and the
  // colours "_Tint", "_EdgeColor", "_ShineColor". False when there is no such property.
  bool Set(std::string_view name, float value);
  bool Set(std::string_view name, const Color& value);
  float* Number(std::string_view name);
  Color* ColorOf(std::string_view name);
};
