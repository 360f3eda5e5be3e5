/*
 * Opens one font file with both FreeType and HarfBuzz, the latter for the kerning of letter pairs.
 * At rescales the one FreeType face that all sizes share, while the HarfBuzz font keeps to the
 * font's own units, so a pair's kerning is independent of the last size set and can be remembered.
 */
#include "engine/platform/FontFile.h"

FontFile::FontFile(FT_Library library, const std::string& path) {
  if (FT_New_Face(library, path.c_str(), 0, &face) != 0) throw std::runtime_error("can't open font " + path);
  if (!FT_IS_SCALABLE(face)) {
    // A constructor that throws gets no destructor call, so the face has to be freed here.
    FT_Done_Face(face);
    throw std::runtime_error("font has no outlines: " + path);
  }
  hb_blob_t* blob = hb_blob_create_from_file(path.c_str());
  hb_face_t* tables = hb_face_create(blob, 0);
  shaper = hb_font_create(tables);  // in the font's own units
  // HarfBuzz counts references: the font holds on to the tables and these to the blob.
  hb_face_destroy(tables);
  hb_blob_destroy(blob);
}

FontFile::~FontFile() {
  hb_font_destroy(shaper);
  FT_Done_Face(face);
}

FT_Face FontFile::At(float pixels) {
  // FreeType takes 64ths of a point, and at 72 dots per inch a point is a pixel: 20.5 pixels
  // become 1312.
  FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(std::lround(pixels * 64)), 72, 72);
  return face;
}

float FontFile::Kerning(char32_t left, char32_t right) {
  // The left letter fills the upper 32 bits, so AV and VA are different keys. A new pair starts at
  // 0 and keeps it if shaping gives nothing usable.
  auto [known, isNew] = kernings.try_emplace(static_cast<uint64_t>(left) << 32 | right, 0.0f);
  if (!isNew) return known->second;
  uint32_t pair[] = {left, right};
  hb_buffer_t* buffer = hb_buffer_create();
  hb_buffer_add_utf32(buffer, pair, 2, 0, 2);
  hb_buffer_guess_segment_properties(buffer);
  // Letters are drawn one by one, so a joined form has no use.
  hb_feature_t separate[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END},
                             {HB_TAG('c', 'a', 'l', 't'), 0, 0, HB_FEATURE_GLOBAL_END}};
  hb_shape(shaper, buffer, separate, 2);
  unsigned count = 0;
  hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, nullptr);
  hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  // Should the pair still merge into one glyph, or run right to left, the first advance would not
  // tell the kerning.
  if (count == 2 && HB_DIRECTION_IS_FORWARD(hb_buffer_get_direction(buffer))) {
    // What the neighbour changes in the first letter's advance: -100 in a font of 1000 units per
    // em gives -0.1.
    hb_position_t change = places[0].x_advance - hb_font_get_glyph_h_advance(shaper, glyphs[0].codepoint);
    known->second = static_cast<float>(change) / static_cast<float>(face->units_per_EM);
  }
  hb_buffer_destroy(buffer);
  return known->second;
}
