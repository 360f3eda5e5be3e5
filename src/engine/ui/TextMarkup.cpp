#include "engine/ui/TextMarkup.h"

#include <charconv>

#include "engine/data/Unicode.h"

namespace {

constexpr char32_t ObjectReplacement = 0xFFFC;

struct Tag {
  std::string_view name, value;
  bool closing = false;
};

// "<size=60%>" is size and 60%; "<sprite name="power">" is sprite and power.
std::optional<Tag> ReadTag(std::string_view inner) {
  Tag tag;
  if (inner.starts_with('/')) {
    tag.closing = true;
    inner.remove_prefix(1);
  }
  const size_t nameEnd = inner.find_first_of("= ");
  tag.name = inner.substr(0, nameEnd);
  if (nameEnd == std::string_view::npos) return tag;
  const size_t equals = inner.find('=', nameEnd);
  if (equals == std::string_view::npos) return std::nullopt;
  tag.value = inner.substr(equals + 1);
  if (tag.value.size() >= 2 && tag.value.front() == '"' && tag.value.back() == '"') {
    tag.value = tag.value.substr(1, tag.value.size() - 2);
  }
  return tag;
}

bool ReadSize(std::string_view text, float& scale) {
  float percent = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), percent);
  if (error != std::errc() || std::string_view(end, text.data() + text.size() - end) != "%") return false;
  scale = std::clamp(percent / 100, 0.01f, 10.0f);
  return true;
}

bool ReadColor(std::string_view text, std::optional<Color>& color) {
  try {
    color = Color::Hex(text);
    return true;
  } catch (const std::invalid_argument&) {
    return false;
  }
}

bool ReadAlignment(std::string_view text, std::optional<TextAlignment>& alignment) {
  if (text == "left") {
    alignment = TextAlignment::Left;
  } else if (text == "center") {
    alignment = TextAlignment::Center;
  } else if (text == "right") {
    alignment = TextAlignment::Right;
  } else {
    return false;
  }
  return true;
}

class MarkupReader {
 public:
  TextMarkup Read(std::string_view text) {
    size_t shown = 0;  // all before it is in the result
    for (size_t open = text.find('<'); open != std::string_view::npos; open = text.find('<', open + 1)) {
      const size_t close = text.find_first_of("<>", open + 1);
      if (close == std::string_view::npos) break;
      if (text[close] == '<') continue;
      const std::optional<Tag> tag = ReadTag(text.substr(open + 1, close - open - 1));
      if (!tag) continue;
      // What came before the tag still looks the old way, so it is taken over first.
      const std::string_view before = text.substr(shown, open - shown);
      if (!Known(*tag)) continue;
      Append(before);
      Apply(*tag);
      shown = close + 1;
      open = close;
    }
    Append(text.substr(shown));
    return std::move(result);
  }

 private:
  struct Open {
    std::string_view name;
    TextRun before;
  };

  bool Known(const Tag& tag) {
    TextRun scratch;
    return tag.name == "br" || (tag.name == "sprite" && !tag.value.empty()) ||
           (tag.closing ? IsRunTag(tag.name) : Change(tag, scratch));
  }
  static bool IsRunTag(std::string_view name) {
    return name == "b" || name == "u" || name == "color" || name == "size" || name == "link" ||
           name == "align";
  }

  bool Change(const Tag& tag, TextRun& changed) {
    if (tag.name == "b") return changed.bold = true;
    if (tag.name == "u") return changed.underlined = true;
    if (tag.name == "color") return ReadColor(tag.value, changed.color);
    if (tag.name == "size") return ReadSize(tag.value, changed.scale);
    if (tag.name == "align") return ReadAlignment(tag.value, changed.alignment);
    if (tag.name == "link") {
      changed.link = static_cast<int>(result.links.size());
      return true;
    }
    return false;
  }

  // Takes back only what the closed tag changed: tags may overlap.
  static void Restore(std::string_view name, const TextRun& before, TextRun& run) {
    if (name == "b") run.bold = before.bold;
    if (name == "u") run.underlined = before.underlined;
    if (name == "color") run.color = before.color;
    if (name == "size") run.scale = before.scale;
    if (name == "align") run.alignment = before.alignment;
    if (name == "link") run.link = before.link;
  }

  void Apply(const Tag& tag) {
    if (tag.name == "br") return Append("\n");
    if (tag.name == "sprite") {
      StoreRun();
      result.characters.push_back({ObjectReplacement, static_cast<uint32_t>(result.runs.size() - 1),
                                   static_cast<int>(result.sprites.size())});
      const bool isPath = tag.value.find('/') != std::string_view::npos;
      result.sprites.push_back((isPath ? "" : "Text/") + std::string(tag.value));
      return;
    }
    if (!tag.closing) {
      opened.push_back({tag.name, run});
      Change(tag, run);
      if (tag.name == "link") result.links.emplace_back(tag.value);
    } else {
      const auto match = std::find_if(opened.rbegin(), opened.rend(),
                                      [&](const Open& open) { return open.name == tag.name; });
      if (match == opened.rend()) return;
      Restore(tag.name, match->before, run);
      opened.erase(std::next(match).base());
    }
    runStored = false;
  }

  void StoreRun() {
    if (!runStored) result.runs.push_back(run);
    runStored = true;
  }

  void Append(std::string_view text) {
    if (text.empty()) return;
    StoreRun();
    for (const char32_t code : ToCharacters(text)) {
      if (code != U'\r') result.characters.push_back({code, static_cast<uint32_t>(result.runs.size() - 1)});
    }
  }

  TextMarkup result;
  TextRun run;
  bool runStored = false;
  std::vector<Open> opened;
};

}  // namespace

TextMarkup TextMarkup::Parse(std::string_view text, bool raw) {
  if (!raw) return MarkupReader().Read(text);
  TextMarkup markup;
  markup.runs.emplace_back();
  for (const char32_t code : ToCharacters(text)) markup.characters.push_back({code, 0});
  return markup;
}
