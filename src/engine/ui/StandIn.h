#pragma once
#include "engine/ui/Graphic.h"

// Shows where a picture is missing, with its name.
void DrawStandIn(DrawContext& context, const Rect& rect, const std::string& name);
