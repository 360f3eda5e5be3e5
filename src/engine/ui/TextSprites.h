#pragma once
#include <map>
#include <string>

#include "engine/draw/Texture.h"

// Pictures that stand in a line of text: <sprite name="power"> is assets/sprites/Text/power, and a name with
// a slash is any other path below assets/sprites.
class TextSprites {
 public:
  float Aspect(const std::string& name);  // width for a height of 1
  TexturePtr Get(const std::string& name, int pixelHeight);

 private:
  std::map<std::pair<std::string, int>, TexturePtr> pictures;
};
