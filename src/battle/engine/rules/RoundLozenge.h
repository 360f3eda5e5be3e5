#pragma once
#include "cards/model/RWCardModel.h"

// The arena of one round: an album, perhaps narrowed to one of its collections, whose cards get more power.
struct RoundLozenge {
  std::string albumKey;
  std::string collectionKey;
  int64_t albumBoost = 0;
  int64_t collectionBoost = 0;
  bool isDuplicateRound = false;  // the album has another round in this match

  // The key that a card matches, and its boost. A collection wins over its album.
  std::pair<std::string, int> BoostFor(const RWCardModel& card) const {
    if (!collectionKey.empty() && collectionKey == card.collectionKey)
      return {collectionKey, static_cast<int>(collectionBoost)};
    if (!albumKey.empty() && albumKey == card.albumKey) return {albumKey, static_cast<int>(albumBoost)};
    return {"", 0};
  }
};
