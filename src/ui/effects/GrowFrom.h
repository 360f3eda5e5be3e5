#pragma once
#include "engine/core/Tweens.h"

struct Rect;

// Lets a thing come to its place from another one on the screen, as large as that at first. Its pivot is its
// middle.
Tween GrowFrom(Object& thing, const Rect& from, double seconds);
