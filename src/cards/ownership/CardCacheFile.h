#pragma once
#include <filesystem>
#include <string>

#include "cards/ownership/RWCardSummary.h"

// The player's cards as the last session left them: "checksum|watermark|table". A file that was damaged or
// edited is set aside and reads as if there were none.
class CardCacheFile {
 public:
  struct Content {
    int64_t watermark = 0;
    OrderedMap<int, RWCardSummary> cards;
  };

  CardCacheFile(const std::filesystem::path& folder, const std::string& custId,
                const std::string& firebaseUID);
  std::optional<Content> Read() const;
  void Write(const Content& content) const;

 private:
  const std::filesystem::path file;
  const std::string owner;

  std::string Checksum(std::string_view table) const;
};
