#include "engine/draw/PictureCache.h"

#include "engine/draw/OffscreenPicture.h"

TexturePtr PictureCache::Find(const DisplayList& list, const Rect& area) {
  const OffscreenPicture picture(list, area);
  const uint64_t hash = picture.Hash();
  if (TexturePtr known = pictures.Find(hash)) return known;
  return pictures.Keep(hash, picture.Draw());
}
