#pragma once
#include <string>

#include "engine/data/Random.h"
#include "operator/pictures/Canvas.h"

// Fills the canvas with the landscape of an album ("SEA", "SPA"...) in shades of one colour. An unknown
// album gets plain hills.
void DrawScenery(Canvas& canvas, const std::string& album, const Colour& colour, Random& random);
