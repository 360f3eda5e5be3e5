/*
 * Finds a picture's width and height in its first bytes. SizeInHeader tells the format by its
 * signature and passes the bytes to that format's reader; whatever has no known signature is
 * searched for an SVG tag. The readers share Header, whose bounds checks let them ask for fixed
 * places without looking at the length first.
 */
#include "engine/platform/PictureHeader.h"

#include <pugixml.hpp>

namespace {

// Reads as 0 whatever lies behind the end.
struct Header {
  std::span<const uint8_t> bytes;

  uint32_t At(size_t place) const { return place < bytes.size() ? bytes[place] : 0; }
  int BigEndian16(size_t place) const { return static_cast<int>(At(place) << 8 | At(place + 1)); }
  uint32_t LittleEndian24(size_t place) const { return At(place) | At(place + 1) << 8 | At(place + 2) << 16; }
  // substr throws when it starts beyond the end, hence the check before it.
  bool Has(size_t place, std::string_view text) const {
    return place < bytes.size() && Text().substr(place).starts_with(text);
  }
  std::string_view Text() const { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }
};

PictureSize SizeOfPng(const Header& header) {
  const auto length = [&](size_t place) {
    // Joins two halves of 16 bits; without its top bit the number can't become negative.
    return (header.BigEndian16(place) & 0x7fff) << 16 | header.BigEndian16(place + 2);
  };
  return {length(16), length(20)};
}

// Goes from segment to segment up to the frame.
PictureSize SizeOfJpeg(const Header& header) {
  for (size_t place = 2; header.At(place) == 0xff;) {
    const uint32_t kind = header.At(place + 1);
    // These three kinds lie among the frames' numbers but hold tables or are reserved.
    const bool isFrame = kind >= 0xc0 && kind <= 0xcf && kind != 0xc4 && kind != 0xc8 && kind != 0xcc;
    // A frame names its height before its width.
    if (isFrame) return {header.BigEndian16(place + 7), header.BigEndian16(place + 5)};
    // An extra 0xff is filling and is skipped alone. Otherwise the length counts its own two bytes
    // but not the two of the marker: 16 leads 18 bytes on. Each round moves forward, and the 0
    // behind the end stops the loop.
    place += kind == 0xff ? 1 : 2 + static_cast<size_t>(header.BigEndian16(place + 2));
  }
  return {};
}

PictureSize SizeOfWebP(const Header& header) {
  const auto size = [](uint32_t width, uint32_t height) {
    return PictureSize{static_cast<int>(width), static_cast<int>(height)};
  };
  // The format stores one less than the size: 799 means 800.
  if (header.Has(12, "VP8X")) return size(header.LittleEndian24(24) + 1, header.LittleEndian24(27) + 1);
  constexpr uint32_t bits = 0x3fff;
  // The size takes 14 bits; those above are a hint for scaling.
  if (header.Has(12, "VP8 ")) return size(header.LittleEndian24(26) & bits, header.LittleEndian24(28) & bits);
  // The lossless kind packs two numbers of 14 bits, each one less than the size, behind a
  // signature byte.
  const uint32_t both = header.LittleEndian24(21) | header.At(24) << 24;
  return size((both & bits) + 1, (both >> 14 & bits) + 1);
}

PictureSize SizeOfSvg(std::string_view text) {
  // Without "<svg" the second search starts at npos and finds nothing either, so one check covers
  // both.
  const size_t begin = text.find("<svg"), end = text.find('>', begin);
  if (end == text.npos) return {};
  std::string root(text.substr(begin, end - begin));
  // Closes the tag so that it parses as a whole document: <svg width="10"> becomes <svg
  // width="10"/>, and what follows it needn't be read.
  if (!root.ends_with('/')) root += '/';
  pugi::xml_document document;
  document.load_string((root + ">").c_str());
  const auto length = [&](const char* name) {
    // A missing attribute counts as 0, and 10.2 is rounded up to 11.
    const double said = document.first_child().attribute(name).as_double();
    return static_cast<int>(std::ceil(std::clamp(said, 0.0, 1e6)));
  };
  return {length("width"), length("height")};
}

}  // namespace

PictureSize SizeInHeader(std::span<const uint8_t> bytes) {
  const Header header{bytes};
  if (header.Has(0, "\x89PNG")) return SizeOfPng(header);
  if (header.Has(0, "\xff\xd8")) return SizeOfJpeg(header);
  if (header.Has(0, "RIFF") && header.Has(8, "WEBP")) return SizeOfWebP(header);
  return SizeOfSvg(header.Text());
}
