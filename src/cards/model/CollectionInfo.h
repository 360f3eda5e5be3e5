#pragma once
#include "engine/draw/Color.h"

// The colour that stands for an album wherever its cards are shown.
struct CollectionInfo {
  enum class AlbumCollections {
    ARTS = 0,
    EXP = 1,
    LOL = 2,
    SEA = 3,
    PAL = 4,
    SCI = 5,
    SPA = 6,
    GEO = 7,
    TECH = 8
  };

  // Grey for an album that this version of the game doesn't know.
  static Color GetColourFromAlbum(std::string_view code);
};
