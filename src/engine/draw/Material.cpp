/*
 * Finds properties by name; the setters write through the pointer that the lookups return, so an
 * unknown name changes nothing.
 */
#include "engine/draw/Material.h"

float* Material::Number(std::string_view name) {
  // Pointers to members let one table serve all materials; what is returned points into this
  // material and lives no longer than it.
  static constexpr std::pair<std::string_view, float Material::*> numbers[] = {
      {"_GreyScale", &Material::greyscale},   {"_Cutoff", &Material::cutoff},
      {"_EdgeWidth", &Material::edgeWidth},   {"_ShineDistance", &Material::shine},
      {"_ShineWidth", &Material::shineWidth}, {"_Mask", &Material::mask}};
  for (auto [known, member] : numbers) {
    if (known == name) return &(this->*member);
  }
  return nullptr;
}

Color* Material::ColorOf(std::string_view name) {
  if (name == "_Tint") return &tint;
  if (name == "_EdgeColor") return &edge;
  if (name == "_ShineColor") return &shineColor;
  return nullptr;
}

bool Material::Set(std::string_view name, float value) {
  float* number = Number(name);
  if (number) *number = value;
  // A pointer that isn't null becomes true.
  return number;
}

bool Material::Set(std::string_view name, const Color& value) {
  Color* color = ColorOf(name);
  if (color) *color = value;
  return color;
}
