#pragma once
#include <string>
#include <vector>

// Hebrew and Arabic run from right to left, and Arabic letters join their neighbours.
namespace TextDirection {

bool HasRightToLeft(const std::u32string& text);
// As many characters as before; one that became part of its neighbour has no width any more.
std::u32string Join(const std::u32string& text);

struct Place {
  size_t character;  // of the line
  bool reversed;     // read from right to left
};
std::vector<Place> FromLeftToRight(const std::u32string& line);

}  // namespace TextDirection
