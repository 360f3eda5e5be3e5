#pragma once
#include "engine/core/Component.h"
#include "ui/effects/AlbumsData.h"

// What takes an album's colour.
class AlbumColorableObject : public Component {
 public:
  static Color ColourForAlbum(const std::string& albumKey) {
    return AlbumsData::ColourOf(albumKey, AlbumsData::Shade::Glow);
  }
};
