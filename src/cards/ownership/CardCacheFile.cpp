#include "cards/ownership/CardCacheFile.h"

#include <openssl/evp.h>

#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/data/Unicode.h"

namespace {

// One "?" for each character that isn't ASCII.
std::string Ascii(std::string_view text) {
  std::string ascii;
  for (const unsigned char c : text) {
    const bool insideCharacter = (c & 0xC0) == 0x80;
    if (!insideCharacter) ascii += c < 0x80 ? static_cast<char>(c) : '?';
  }
  return ascii;
}

int64_t ReadNumber(std::string_view text) {
  if (const auto number = ToNumber<int64_t>(text)) return *number;
  throw DataError("no watermark");
}

}  // namespace

CardCacheFile::CardCacheFile(const std::filesystem::path& folder, const std::string& custId,
                             const std::string& firebaseUID)
    : file(folder / ("cs_" + EncodeFileName(custId))), owner(custId + firebaseUID) {}

std::optional<CardCacheFile::Content> CardCacheFile::Read() const {
  if (!std::filesystem::exists(file)) return std::nullopt;
  try {
    const std::string text = ReadFile(file);
    const size_t first = text.find('|');
    const size_t second = first == text.npos ? first : text.find('|', first + 1);
    if (second == text.npos) throw DataError("a part is missing");
    const std::string_view table = std::string_view(text).substr(second + 1);
    if (Checksum(table) != text.substr(0, first)) throw DataError("the checksum is another");
    return Content{ReadNumber(std::string_view(text).substr(first + 1, second - first - 1)),
                   FromJson<OrderedMap<int, RWCardSummary>>(ParseJson(table))};
  } catch (const DataError& error) {
    LogWarning("Error Getting CS Cache: {}", error.what());
  }
  SetAside(file);
  return std::nullopt;
}

void CardCacheFile::Write(const Content& content) const {
  const std::string table = JsonText(ToJson(content.cards));
  try {
    WriteFile(file, fmt::format("{}|{}|{}", Checksum(table), content.watermark, table));
  } catch (const DataError& error) {
    LogWarning("The owned cards are asked for anew: {}", error.what());
  }
}

std::string CardCacheFile::Checksum(std::string_view table) const {
  const std::string text = Ascii(owner) + Ascii(table);
  std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
  unsigned int length = 0;
  EVP_Digest(text.data(), text.size(), digest.data(), &length, EVP_md5(), nullptr);
  return fmt::format("{:02X}", fmt::join(digest.begin(), digest.begin() + length, "-"));
}
