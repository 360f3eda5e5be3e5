#include "engine/core/Binder.h"

#include <charconv>
#include <sstream>
#include <stdexcept>

#include "engine/core/TypeName.h"

namespace {
[[noreturn]] void Fail(const char* name, std::string_view text, const char* expected) {
  throw std::runtime_error(fmt::format("{}=\"{}\": expected {}", name, text, expected));
}

template <class T>
std::string_view Number(const char* name, std::string_view text, T& value) {
  const size_t start = text.find_first_not_of(' ');
  if (start != std::string_view::npos) text.remove_prefix(start);
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc()) Fail(name, text, "a number");
  return text.substr(end - text.data());
}

template <class T>
void OneNumber(const char* name, std::string_view text, T& value) {
  if (!Number(name, text, value).empty()) Fail(name, text, "one number");
}
}  // namespace

Object* Binder::Lookup(const char* id) {
  if (parts.empty()) {
    std::vector<Object*> queue{&root};
    for (size_t i = 0; i < queue.size(); ++i) {
      for (auto& child : queue[i]->Children()) queue.push_back(child.get());
      parts.emplace(queue[i]->name, queue[i]);
    }
  }
  const auto found = parts.find(id);
  return found == parts.end() ? nullptr : found->second;
}

Binder& Binder::Action(const char* method, std::function<void(Object&)> call) {
  root.Visit([&](Object& object) {
    for (auto& action : object.actions) {
      if (action.method == method) action.call = call;
    }
  });
  return *this;
}

void Binder::Missing(const char* id) const {
  throw std::runtime_error(
      fmt::format("{} needs a part named '{}' below '{}'", TypeNameOf(component), id, root.name));
}

void Binder::WrongType(const char* id, const Object& object, const std::type_info& type) {
  std::string has;
  for (auto& component : object.Components()) has += " " + TypeNameOf(*component);
  throw std::runtime_error(
      fmt::format("'{}' is to be a {}, but has:{}", id, TypeName(type), has.empty() ? " nothing" : has));
}

void Binder::Parse(const char*, std::string_view text, std::string& value) { value = text; }

void Binder::Parse(const char* name, std::string_view text, bool& value) {
  if (text != "true" && text != "false") Fail(name, text, "true or false");
  value = text == "true";
}

void Binder::Parse(const char* name, std::string_view text, int& value) { OneNumber(name, text, value); }
void Binder::Parse(const char* name, std::string_view text, float& value) { OneNumber(name, text, value); }
void Binder::Parse(const char* name, std::string_view text, double& value) { OneNumber(name, text, value); }

void Binder::Parse(const char* name, std::string_view text, Vec2& value) {
  const std::string_view rest = Number(name, text, value.x);
  value.y = value.x;
  if (!rest.empty()) OneNumber(name, rest, value.y);
}

void Binder::Parse(const char* name, std::string_view text, Color& value) {
  try {
    value = Color::Hex(text);
  } catch (const std::exception&) {
    Fail(name, text, "a colour such as #FF8800");
  }
}

void Binder::Parse(const char*, std::string_view text, std::vector<std::string>& value) {
  value.clear();
  std::istringstream parts{std::string(text)};
  for (std::string part; std::getline(parts >> std::ws, part, ',');) value.push_back(part);
}

void Binder::Parse(const char* name, std::string_view text, std::vector<float>& value) {
  value.clear();
  while (text.find_first_not_of(' ') != std::string_view::npos) {
    text = Number(name, text, value.emplace_back());
    if (!text.empty() && text.front() != ' ') Fail(name, text, "numbers with spaces between them");
  }
}

void Binder::Parse(const char* name, std::string_view text, std::vector<Color>& value) {
  value.clear();
  for (size_t start = text.find_first_not_of(' '); start != std::string_view::npos;
       start = text.find_first_not_of(' ', start)) {
    const size_t end = std::min(text.find(' ', start), text.size());
    Parse(name, text.substr(start, end - start), value.emplace_back());
    start = end;
  }
}

int Binder::Choose(const char* name, std::string_view text, std::initializer_list<const char*> words) {
  std::string list;
  int index = 0;
  for (const char* word : words) {
    if (text == word) return index;
    list += (index++ ? ", " : "one of ") + std::string(word);
  }
  Fail(name, text, list.c_str());
}
