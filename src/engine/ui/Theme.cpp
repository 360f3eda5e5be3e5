#include "engine/ui/Theme.h"

#include <sstream>

#include "engine/data/Log.h"
#include "engine/ui/Assets.h"

const Theme& Theme::Get() {
  static Theme theme;
  static int version = 0;
  if (version != Assets::Version()) {
    version = Assets::Version();
    theme = {};
    const auto file = Assets::Folder() / "theme.xml";
    if (std::filesystem::exists(file)) {
      try {
        theme.Read(Markup::Load(file.string()));
      } catch (const std::exception& error) {
        LogError("{}", error.what());
      }
    }
  }
  return theme;
}

void Theme::Read(const Markup& root) {
  for (const Markup& child : root.children) {
    if (child.element == "values") {
      for (auto& [name, value] : child.attributes) values[name] = Expand(value, child);
    } else if (child.element == "layers") {
      std::istringstream names(child.text);
      layers.assign(std::istream_iterator<std::string>(names), {});
    } else {
      Markup style = child;
      const std::string name = style.Take("style");
      for (auto& [attribute, value] : style.attributes) value = Expand(value, child);
      if (!styles.emplace(child.element + " " + name, style).second)
        child.Fail("this style is there already");
    }
  }
}

const std::string& Theme::Value(const std::string& name) const {
  const auto found = values.find(name);
  if (found == values.end()) throw std::runtime_error("the theme has no value '" + name + "'");
  return found->second;
}

Color Theme::ColorNamed(const std::string& name) const { return Color::Hex(Value(name)); }

int Theme::Layer(std::string_view name) const {
  const auto place = [&](std::string_view layer) {
    return static_cast<int>(std::find(layers.begin(), layers.end(), layer) - layers.begin());
  };
  const int found = place(name.empty() ? "Default" : name);
  if (found == static_cast<int>(layers.size())) {
    throw std::runtime_error(fmt::format("the theme has no layer '{}'", name));
  }
  return found - place("Default");
}

void Theme::Apply(Markup& element) const {
  for (auto& [name, value] : element.attributes) value = Expand(value, element);
  AddStyle(element, element.Take("style"));
}

void Theme::AddStyle(Markup& element, const std::string& style) const {
  const auto found = styles.find(element.element + " " + style);
  if (found == styles.end()) {
    if (!style.empty()) element.Fail(fmt::format("the theme has no {} style '{}'", element.element, style));
    return;
  }
  const std::string* like = nullptr;
  for (auto& [name, value] : found->second.attributes) {
    if (name == "like") {
      like = &value;
    } else if (name == "components") {  // these add up
      element.Set(name, element.Take(name) + " " + value);
    } else {
      element.SetDefault(name, value);
    }
  }
  if (!style.empty()) AddStyle(element, like ? *like : "");
}

std::string Theme::Expand(const std::string& text, const Markup& place) const {
  if (text.find('$') == std::string::npos) return text;
  std::string expanded;
  for (size_t i = 0; i < text.size();) {
    const bool named =
        text[i] == '$' && i + 1 < text.size() && std::isalpha(static_cast<unsigned char>(text[i + 1]));
    if (!named) {  // also the dollar of a price
      expanded += text[i++];
      continue;
    }
    size_t end = i + 1;
    while (end < text.size() && std::isalnum(static_cast<unsigned char>(text[end]))) ++end;
    const std::string name = text.substr(i + 1, end - i - 1);
    const auto found = values.find(name);
    if (found == values.end()) place.Fail(fmt::format("the theme has no value '{}'", name));
    expanded += found->second;
    i = end;
  }
  return expanded;
}
