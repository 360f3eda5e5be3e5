/*
 * Keeps two stores: opened font files, which stay, and the faces made from them, which have
 * limited room measured by their pixels.
 */
#pragma once
#include <map>

#include "engine/data/RecentlyUsed.h"
#include "engine/draw/Font.h"
#include "engine/platform/OutlineFace.h"

class FontFiles : public FontLibrary {
 public:
  FontFiles();

  FontFacePtr Open(const std::string& file, float pixels, float outline, int softness) override;
  void SetFallbacks(std::vector<std::string> files) override;

 private:
  static constexpr size_t roomForPixels = 4'000'000;

  std::shared_ptr<FontFile> FileAt(const std::string& path);

  /* Declared before the files, so that this reference is released after them: they were opened
     with its library. */
  std::shared_ptr<FontShare> shared;
  std::map<std::string, std::shared_ptr<FontFile>> files;
  RecentlyUsed<std::string, OutlineFace> faces{roomForPixels, &OutlineFace::PixelsOf};
  std::vector<std::string> fallbacks;
};
