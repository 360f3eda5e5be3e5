/*
 * Finds an album's colour by searching a small table for its code. The match is exact and
 * case-sensitive, so "sea" gets the fallback colour, not that of "SEA".
 */
#include "cards/model/CollectionInfo.h"

Color CollectionInfo::GetColourFromAlbum(std::string_view code) {
  // In the order of AlbumCollections.
  constexpr std::pair<std::string_view, std::string_view> colours[] = {
      {"ARTS", "#D9488B"}, {"EXP", "#E0A021"}, {"LOL", "#7FB32E"}, {"SEA", "#1FA7D8"}, {"PAL", "#C46A35"},
      {"SCI", "#37B46B"},  {"SPA", "#7A5CE0"}, {"GEO", "#4E9A8B"}, {"TECH", "#8A97A8"}};
  for (const auto& [album, colour] : colours)
    if (album == code) return Color::Hex(colour);
  return Color::Hex("#9AA0A6");
}
