#pragma once
#include "engine/core/World.h"

// The fullest moment of a battle: twenty cards, some flying, some turning over, one burning, one shining,
// with beams, sparks and glows.
void BuildBattleStage(World& world);
