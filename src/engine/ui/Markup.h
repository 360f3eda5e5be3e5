#pragma once
#include <memory>
#include <string>
#include <vector>

// An element of an XML file, with its place for messages.
struct Markup {
  std::string element;
  std::vector<std::pair<std::string, std::string>> attributes;
  std::vector<Markup> children;
  std::string text;
  std::shared_ptr<const std::string> file;
  int line = 0;

  static Markup Load(const std::string& file);

  const std::string* Find(std::string_view attribute) const;
  std::string Take(std::string_view attribute);  // removes it; empty when there is none
  void Set(const std::string& attribute, const std::string& value);
  void SetDefault(const std::string& attribute, const std::string& value);
  [[noreturn]] void Fail(const std::string& message) const;  // std::runtime_error "file:line: message"
};

// A component that is written as a table inside its object's element, such as animation clips. ComponentTypes
// takes it like any other; the element then adds to its parent's object instead of making a child.
class ReadsMarkup {
 public:
  virtual ~ReadsMarkup() = default;
  virtual void Read(const Markup& markup) = 0;  // before Bind; Markup::Fail names the place of an error
};
