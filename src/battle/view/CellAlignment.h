#pragma once
#include "engine/ui/ListView.h"

// Where the rows of a list lie that has more room than it needs.
enum class CellAlignment { TOP, CENTER, BOTTOM };

void AlignCells(ListView& scroller, ListSource& source, CellAlignment alignment);
