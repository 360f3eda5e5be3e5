#include "engine/draw/PictureCache.h"

#include "engine/draw/OffscreenPicture.h"

TexturePtr PictureCache::Find(const DisplayList& list, const Rect& area) {
  const OffscreenPicture picture(list, area);
  const auto [place, isNew] = places.try_emplace(picture.Hash());
  if (isNew) {
    kept.push_front({picture.Hash(), picture.Draw()});
    place->second = kept.begin();
    const TexturePtr drawn = kept.front().picture;  // shown from now on
    Drop(roomForPixels);
    return drawn;
  }
  kept.splice(kept.begin(), kept, place->second);
  return kept.front().picture;
}

void PictureCache::Drop(size_t room) {
  size_t pixels = 0;
  for (auto one = kept.begin(); one != kept.end();) {
    const Texture& picture = *one->picture;
    const size_t own = static_cast<size_t>(picture.Width()) * picture.Height();
    if (pixels + own <= room || one->picture.use_count() > 1) {
      pixels += own;
      ++one;
    } else {
      places.erase(one->hash);
      one = kept.erase(one);
    }
  }
}
