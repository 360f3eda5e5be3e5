#pragma once
#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>

#include <memory>
#include <string>
#include <unordered_map>

// An opened font file, shared by the faces of all sizes.
class FontFile {
 public:
  FontFile(FT_Library library, const std::string& path);
  ~FontFile();
  FontFile(const FontFile&) = delete;
  FontFile& operator=(const FontFile&) = delete;

  FT_Face At(float pixels);  // scaled to this size until the next call
  bool Has(char32_t character) const { return FT_Get_Char_Index(face, character) != 0; }
  float Kerning(char32_t left, char32_t right);  // for a size of one pixel

 private:
  FT_Face face = nullptr;
  hb_font_t* shaper = nullptr;
  std::unordered_map<uint64_t, float> kernings;
};
