#include "engine/ui/ClipTable.h"

#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"

namespace {
std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  while (!text.empty()) {
    const size_t end = std::min(text.find(separator), text.size());
    if (const auto part = Trimmed(text.substr(0, end)); !part.empty()) parts.push_back(part);
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return parts;
}

const std::string& Needed(const Markup& markup, const char* attribute) {
  const std::string* value = markup.Find(attribute);
  if (!value) markup.Fail(fmt::format("{} needs {}=\"...\"", markup.element, attribute));
  return *value;
}

template <class T>
T Optional(const Markup& markup, const char* attribute, T value) {
  if (const std::string* text = markup.Find(attribute)) Binder::Parse(attribute, *text, value);
  return value;
}

void AllowOnly(const Markup& markup, std::initializer_list<std::string_view> known) {
  for (const auto& [name, value] : markup.attributes) {
    if (std::ranges::find(known, name) == known.end())
      markup.Fail(fmt::format("{} has no attribute '{}'", markup.element, name));
  }
}

// "0.3: 1.2 outBack": the last word may be an easing.
ClipTable::Key ReadKey(const AnimatedProperty& property, std::string_view text) {
  const size_t colon = text.find(':');
  if (colon == std::string_view::npos)
    throw std::runtime_error(fmt::format("a key is \"time: value easing\", not \"{}\"", text));
  ClipTable::Key key{.easing = Easing::Linear};
  Binder::Parse("time", Trimmed(text.substr(0, colon)), key.time);
  std::string_view value = Trimmed(text.substr(colon + 1));
  const size_t last = value.rfind(' ');
  if (last != std::string_view::npos && std::isalpha(static_cast<unsigned char>(value[last + 1]))) {
    key.easing = Easing::Named(value.substr(last + 1));
    value = Trimmed(value.substr(0, last));
  }
  key.value = property.Parse(value);
  return key;
}

ClipTable::Track ReadTrack(const Markup& markup) {
  AllowOnly(markup, {"part", "property", "keys"});
  const std::string* part = markup.Find("part");
  ClipTable::Track track{part ? *part : "", &AnimatedProperty::Named(Needed(markup, "property")), {}};
  for (const auto key : Split(Needed(markup, "keys"), ';'))
    track.keys.push_back(ReadKey(*track.property, key));
  if (track.keys.empty() || !std::ranges::is_sorted(track.keys, {}, &ClipTable::Key::time))
    throw std::runtime_error("a Track needs keys, in the order of their times");
  return track;
}

// Errors from reading single values get the place of their element.
template <class Read>
void Placed(const Markup& markup, Read&& read) {
  try {
    read();
  } catch (const std::exception& error) {
    if (markup.file && std::string_view(error.what()).starts_with(*markup.file)) throw;  // has its place
    markup.Fail(error.what());
  }
}
}  // namespace

AnimatedValue ClipTable::Track::At(float time) const {
  const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
  if (next == keys.begin()) return next->value;
  const Key& last = *std::prev(next);
  if (next == keys.end()) return last.value;
  const float part = next->easing((time - last.time) / (next->time - last.time));
  return last.value + (next->value - last.value) * part;
}

ClipTable::ClipTable(const Markup& markup) {
  AllowOnly(markup, {});
  // Parameters first: ways name them.
  for (const Markup& child : markup.children) {
    Placed(child, [&] {
      if (child.element != "Trigger" && child.element != "Parameter") return;
      AllowOnly(child, {"name", "value"});
      parameters[Needed(child, "name")] = {child.element == "Trigger", Optional(child, "value", 0.0)};
    });
  }
  for (const Markup& child : markup.children) {
    Placed(child, [&] {
      if (child.element == "Clip") {
        clips.push_back(ReadClip(child));
      } else if (child.element == "Go") {
        waysFromAny.push_back(ReadWay(child));
      } else if (child.element != "Trigger" && child.element != "Parameter") {
        child.Fail("Clips have no " + child.element);
      }
    });
  }
  if (clips.empty()) markup.Fail("Clips need a Clip");
  CheckWays(markup, waysFromAny);
  for (const Clip& clip : clips) CheckWays(markup, clip.ways);
}

ClipTable::Clip ClipTable::ReadClip(const Markup& markup) const {
  AllowOnly(markup, {"name", "length", "speed", "loop"});
  Clip clip{.name = Needed(markup, "name")};
  for (const Markup& child : markup.children) {
    Placed(child, [&] {
      if (child.element == "Track") {
        clip.tracks.push_back(ReadTrack(child));
        clip.length = std::max(clip.length, clip.tracks.back().keys.back().time);
      } else if (child.element == "Call") {
        AllowOnly(child, {"at", "action"});
        clip.calls.push_back({Optional(child, "at", 0.0f), Needed(child, "action")});
        clip.length = std::max(clip.length, clip.calls.back().time);
      } else if (child.element == "Go") {
        clip.ways.push_back(ReadWay(child));
      } else {
        child.Fail("a Clip has no " + child.element);
      }
    });
  }
  std::ranges::stable_sort(clip.calls, {}, &Call::time);
  clip.length = Optional(markup, "length", clip.length);
  clip.speed = Optional(markup, "speed", 1.0f);
  clip.loop = Optional(markup, "loop", false);
  return clip;
}

ClipTable::Way ClipTable::ReadWay(const Markup& markup) const {
  AllowOnly(markup, {"to", "when", "atEnd"});
  Way way{.to = Needed(markup, "to"), .atEnd = Optional(markup, "atEnd", !markup.Find("when"))};
  const std::string* when = markup.Find("when");
  for (std::string_view text : Split(when ? *when : std::string_view(), ',')) {
    Way::Condition condition{"", '!', 0};  // a bare name: it is set
    const size_t sign = text.find_first_of("<>=");
    if (text.starts_with('!')) {
      text.remove_prefix(1);
      condition.comparison = '=';
    } else if (sign != std::string_view::npos) {
      condition.comparison = text[sign];
      Binder::Parse("when", Trimmed(text.substr(sign + 1)), condition.value);
      text = Trimmed(text.substr(0, sign));
    }
    condition.parameter = text;
    if (!parameters.contains(condition.parameter))
      markup.Fail("there is no parameter '" + condition.parameter + "'");
    way.conditions.push_back(condition);
  }
  return way;
}

void ClipTable::CheckWays(const Markup& markup, const std::vector<Way>& ways) const {
  for (const Way& way : ways) {
    if (!Find(way.to)) markup.Fail("there is no clip '" + way.to + "'");
  }
}

const ClipTable::Clip* ClipTable::Find(std::string_view name) const {
  const auto found = std::ranges::find(clips, name, &Clip::name);
  return found == clips.end() ? nullptr : &*found;
}
