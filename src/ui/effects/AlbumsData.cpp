#include "ui/effects/AlbumsData.h"

#include <algorithm>
#include <array>

#include "engine/ui/Theme.h"

namespace {
constexpr std::array codes{"LOL", "SEA", "PAL", "ARTS", "SCI", "EXP", "SPA"};
}

Color AlbumsData::ColourOf(const std::string& albumKey, Shade shade) {
  static constexpr std::array endings{"", "Deep", "Night", "Light", "Glow", "Bright"};
  const std::string name = "album" + albumKey + endings[static_cast<size_t>(shade)];
  return !albumKey.empty() && Theme::Get().Has(name) ? Theme::Get().ColorNamed(name) : Color::White();
}

Color AlbumsData::GetColourForAlbum(Album album) {
  const auto index = static_cast<size_t>(album);
  return index < codes.size() ? ColourOf(codes[index], Shade::Bright) : Color::White();
}

TextGradient AlbumsData::GetGradientForAlbum(const std::string&) { return GradientOf(codes.front()); }

TextGradient AlbumsData::GradientOf(const std::string& albumKey) {
  return TextGradient::Vertical(ColourOf(albumKey, Shade::Light), ColourOf(albumKey));
}

int AlbumsData::IndexOf(const std::string& albumKey) {
  const auto found = std::find(codes.begin(), codes.end(), albumKey);
  return found == codes.end() ? -1 : static_cast<int>(found - codes.begin());
}
