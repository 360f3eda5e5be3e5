#include "engine/ui/Markup.h"

#include <fstream>
#include <pugixml.hpp>

namespace {
struct Reader {
  const std::string& source;
  std::shared_ptr<const std::string> file;

  int Line(std::ptrdiff_t offset) const {
    return 1 + static_cast<int>(std::count(source.begin(), source.begin() + offset, '\n'));
  }

  Markup Read(const pugi::xml_node& node) const {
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
  std::ifstream in(file, std::ios::binary);
  const std::string source{std::istreambuf_iterator<char>(in), {}};
  Markup place{.file = std::make_shared<std::string>(file), .line = 1};
  if (!in) place.Fail("the file can't be read");
  const Reader reader{source, place.file};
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
