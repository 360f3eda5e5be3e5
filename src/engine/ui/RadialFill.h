#pragma once
#include <vector>

#include "engine/draw/Geometry.h"

// The part of the unit square, y down, that a hand sweeps over from `start` (radians, clockwise from the
// right): first the hand's pivot, then the outline.
std::vector<Vec2> RadialFill(Vec2 pivot, float start, float sweep);
