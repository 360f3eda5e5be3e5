#include "app/Extensions.h"

#include <unicode/utf8.h>

#include <charconv>

#include "engine/draw/Font.h"

namespace {

// Reads member by member, so that one bad value costs only itself.
class LenientReader final : public MemberVisitor {
 public:
  explicit LenientReader(const Json& object) : MemberVisitor(true), object(object) {}
  bool Understood() const { return !wrong && known == object.size(); }

 private:
  const Json& object;
  size_t known = 0;
  bool wrong = false;

  bool Visit(const Member& member) override {
    if (member.use == MemberUse::ColumnOnly || !object.contains(member.name)) return false;
    ++known;
    const Json* value = FindMember(object, member.name);
    if (!value) return false;
    try {
      member.type->read(member.value, *value, ReadMode::Merge);
      return true;
    } catch (const DataError&) {
      wrong = true;
      return false;
    }
  }
};

}  // namespace

bool ExtensionMethods::TryReadMembers(const std::string& text, void* record,
                                      records::MembersFunction members) {
  const auto json = ::TryParseJson(text);
  if (!json || !json->is_object()) return false;
  LenientReader reader(*json);
  members(record, reader);
  return reader.Understood();
}

int64_t DateTimeExtensions::FromEpoch(const std::string& text, bool milliseconds) {
  int64_t number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  int64_t time = 0;
  return __builtin_mul_overflow(number, milliseconds ? 1 : 1000, &time) ? 0 : time;
}

std::string Utilities::FontSupportedString(const std::string& text, const FontFace& font) {
  std::string supported;
  const int32_t length = static_cast<int32_t>(text.size());
  for (int32_t place = 0; place < length;) {
    const int32_t start = place;
    UChar32 character = 0;
    U8_NEXT(text.data(), place, length, character);
    const std::string letter = text.substr(static_cast<size_t>(start), static_cast<size_t>(place - start));
    const bool known = character >= 0 && font.Has(static_cast<char32_t>(character));
    supported += known ? letter : RemoveDiacritics(letter);
  }
  return supported;
}
