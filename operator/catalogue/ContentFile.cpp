#include "operator/catalogue/ContentFile.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/data/Files.h"

namespace {

// The lines of all "{" outside of texts, in order.
std::vector<int> LinesOfObjects(const std::string& text) {
  std::vector<int> lines;
  bool inText = false;
  int line = 1;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '\n') ++line;
    if (text[i] == '\\') ++i;
    if (text[i] == '"') inText = !inText;
    if (text[i] == '{' && !inText) lines.push_back(line);
  }
  return lines;
}

void ListObjects(const Json& json, std::vector<const Json*>& objects) {
  if (json.is_object()) objects.push_back(&json);
  if (!json.is_structured()) return;
  for (const Json& element : json) ListObjects(element, objects);
}

class MemberNames : public MemberVisitor {
 public:
  MemberNames() : MemberVisitor(false) {}
  std::vector<std::string> names;

 private:
  bool Visit(const Member& member) override {
    names.push_back(member.name);
    return false;
  }
};

}  // namespace

ContentFile::ContentFile(const std::filesystem::path& folder, std::string fileName, Problems& problems)
    : name(std::move(fileName)), problems(problems) {
  if (!std::filesystem::exists(folder / name)) return;
  try {
    const std::string text = ReadFile(folder / name);
    json = ParseJson(text);
    FindLines(text);
  } catch (const DataError& error) {
    problems.push_back(fmt::format("{}: {}", name, error.what()));
  }
}

void ContentFile::FindLines(const std::string& text) {
  const std::vector<int> found = LinesOfObjects(text);
  std::vector<const Json*> objects;
  ListObjects(json, objects);
  if (objects.size() != found.size()) problems.push_back(name + ": an object has two members of one name");
  for (size_t i = 0; i < std::min(objects.size(), found.size()); ++i) lines[objects[i]] = found[i];
}

void ContentFile::Report(const Json& at, const std::string& what) const {
  const auto line = lines.find(&at);
  problems.push_back(fmt::format("{}:{}: {}", name, line == lines.end() ? 1 : line->second, what));
}

void ContentFile::CheckMembers(const Json& object, void* record, records::MembersFunction members) const {
  if (!object.is_object()) throw DataError(fmt::format("expected an object, got {}", JsonKind(object)));
  MemberNames known;
  members(record, known);
  for (const auto& [member, value] : object.items()) {
    if (std::ranges::find(known.names, member) == known.names.end())
      Report(object, "unknown member: " + member);
  }
}
