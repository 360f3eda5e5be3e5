/*
 * Looks a picture up by its fingerprint and, when it isn't known, asks leave before drawing and
 * keeping it.
 */
#include "engine/draw/PictureCache.h"

#include "engine/draw/OffscreenPicture.h"

TexturePtr PictureCache::Find(const DisplayList& list, const Rect& area,
                              const std::function<bool()>& mayDraw) {
  const OffscreenPicture picture(list, area);
  const uint64_t hash = picture.Hash();
  if (TexturePtr known = pictures.Find(hash)) return known;
  if (!mayDraw()) return nullptr;
  return pictures.Keep(hash, picture.Draw());
}
