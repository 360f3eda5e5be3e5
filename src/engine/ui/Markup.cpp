#include "engine/ui/Markup.h"

#include <pugixml.hpp>

#include "engine/data/Files.h"

namespace {
struct Reader {
  const std::string& source;
  std::shared_ptr<const std::string> file;
  std::ptrdiff_t counted = 0;
  int line = 1;

  // Asked in the order of the file.
  int Line(std::ptrdiff_t offset) {
    line += static_cast<int>(std::count(source.begin() + counted, source.begin() + offset, '\n'));
    counted = offset;
    return line;
  }

  Markup Read(const pugi::xml_node& node) {
    Markup markup{.element = node.name(), .text = node.text().get(), .file = file};
    markup.line = Line(node.offset_debug());
    for (const auto& attribute : node.attributes()) {
      if (markup.Find(attribute.name())) markup.Fail(fmt::format("'{}' is given twice", attribute.name()));
      markup.attributes.emplace_back(attribute.name(), attribute.value());
    }
    for (const auto& child : node.children()) {
      if (child.type() == pugi::node_element) markup.children.push_back(Read(child));
    }
    return markup;
  }
};
}  // namespace

Markup Markup::Load(const std::string& file) {
  const std::string source = ReadFile(file);
  Markup place{.file = std::make_shared<std::string>(file), .line = 1};
  Reader reader{source, place.file};
  pugi::xml_document document;
  const auto result = document.load_buffer(source.data(), source.size());
  if (!result) {
    place.line = reader.Line(std::min<std::ptrdiff_t>(result.offset, source.size()));
    place.Fail(result.description());
  }
  return reader.Read(document.document_element());
}

const std::string* Markup::Find(std::string_view attribute) const {
  for (auto& [name, value] : attributes) {
    if (name == attribute) return &value;
  }
  return nullptr;
}

std::string Markup::Take(std::string_view attribute) {
  const auto found = std::find_if(attributes.begin(), attributes.end(),
                                  [&](auto& entry) { return entry.first == attribute; });
  if (found == attributes.end()) return "";
  std::string value = std::move(found->second);
  attributes.erase(found);
  return value;
}

void Markup::Set(const std::string& attribute, const std::string& value) {
  Take(attribute);
  attributes.emplace_back(attribute, value);
}

void Markup::SetDefault(const std::string& attribute, const std::string& value) {
  if (!Find(attribute)) attributes.emplace_back(attribute, value);
}

void Markup::Fail(const std::string& message) const {
  throw std::runtime_error(fmt::format("{}:{}: {}", file ? *file : "", line, message));
}
