#pragma once
#include <map>
#include <tuple>

#include "engine/draw/Font.h"
#include "engine/platform/OutlineFace.h"

class FontFiles : public FontLibrary {
 public:
  FontFiles();

  FontFacePtr Open(const std::string& file, float pixels, float outline) override;
  void SetFallbacks(std::vector<std::string> files) override;

 private:
  std::shared_ptr<FontFile> FileAt(const std::string& path);

  std::shared_ptr<FontShare> shared;
  std::map<std::string, std::shared_ptr<FontFile>> files;
  std::map<std::tuple<std::string, float, float>, FontFacePtr> faces;
  std::vector<std::string> fallbacks;
};
