/*
 * Hands out faces by file, size, outline and softness, sharing the opened files between them. Open
 * looks for a known face first and otherwise builds one from the wanted file, followed by the
 * fallbacks in their order.
 */
#include "engine/platform/FontFiles.h"

#include "engine/platform/OutlineFace.h"

FontFiles::FontFiles() : shared(std::make_shared<FontShare>()) {}

FontFacePtr FontFiles::Open(const std::string& file, float pixels, float outline, int softness) {
  const std::string key = fmt::format("{} {} {} {}", file, pixels, outline, softness);
  if (FontFacePtr known = faces.Find(key)) return known;
  std::vector<std::shared_ptr<FontFile>> sources{FileAt(file)};
  for (const std::string& fallback : fallbacks) sources.push_back(FileAt(fallback));
  return faces.Keep(key,
                    std::make_shared<OutlineFace>(shared, std::move(sources), pixels, outline, softness));
}

void FontFiles::SetFallbacks(std::vector<std::string> files) {
  fallbacks = std::move(files);
  // Known faces were built with the former fallbacks and would keep them. The opened files can
  // stay.
  faces.Clear();
}

std::shared_ptr<FontFile> FontFiles::FileAt(const std::string& path) {
  std::shared_ptr<FontFile>& file = files[path];
  // A file that can't be opened throws and leaves an empty entry, so the next call tries again.
  if (!file) file = std::make_shared<FontFile>(shared->library, path);
  return file;
}
