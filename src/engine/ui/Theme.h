#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/draw/Color.h"
#include "engine/ui/Markup.h"
#include "engine/ui/ThemeColour.h"

// assets/theme.xml: the game's look, said once.
//
//   <theme>
//     <values accent="#F2B33D" ink="#0B1020"/>            "$accent" in any layout
//     <layers>Default Particles Top</layers>              back to front, for canvases
//     <Text size="40" color="$ink"/>                      every Text
//     <Text style="heading" size="72"/>                   every <Text style="heading">
//     <Text style="title" like="heading" size="96"/>
//   </theme>
//
// An element's own attributes win over its style's.
class Theme {
 public:
  static const Theme& Get();

  const std::string& Value(const std::string& name) const;  // throws when there is none
  Color ColorOf(ThemeColour colour) const { return ColorNamed(std::string(colour.name)); }
  Color ColorNamed(const std::string& name) const;  // put together of an album's or a rarity's code
  bool Has(const std::string& name) const { return values.contains(name); }
  int Layer(std::string_view name) const;  // its place, 0 for the default one

  // Gives a layout's element what its style says, and puts the values in place of their names.
  void Apply(Markup& element) const;

 private:
  void Read(const Markup& root);
  void AddStyle(Markup& element, const std::string& style) const;
  std::string Expand(const std::string& text, const Markup& place) const;

  std::unordered_map<std::string, std::string> values;
  std::vector<std::string> layers{"Default"};
  std::unordered_map<std::string, Markup> styles;  // by "Text heading"
};
