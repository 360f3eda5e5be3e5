#include "cards/decks/DeckSharingRequests.h"

#include "app/LocalisationManager.h"

void CuratedDeck::AfterJson() {
  const Json* named = attributes.Find("assets");
  if (named && named->is_object()) assets = FromJson<OrderedMap<std::string, Json>>(*named);
}

void SendDeckCodeRequest::Read(const Json& json) {
  answer = ValueOr(json, "share_id", "");
  if (answer.empty()) throw DataError("no code for the deck");
}

bool GetCommunityDeckRequest::IsCode(const std::string& text) {
  constexpr size_t length = 6;
  return text.size() == length && std::ranges::all_of(text, [](unsigned char c) { return std::isalnum(c); });
}

std::string GetCommunityDeckRequest::ErrorText() const {
  constexpr int malformed = 535, unknown = 530;
  if (error.code == malformed) return LocalisationManager::GetLocalisedText("LK_Invalid deck share code");
  if (error.code == unknown)
    return LocalisationManager::GetLocalisedText("LK_The provided deck share code doe");
  return GetErrorMessage(error);
}

void GetCuratedDecksRequest::Read(const Json& json) {
  if (const Json* decks = FindMember(json, "decks")) answer = FromJson<std::vector<CuratedDeck>>(*decks);
  std::ranges::stable_sort(answer, std::greater(), &CuratedDeck::create_date);
  nextQueryDateMillis = ValueOr(json, "nextQueryDateMillis", int64_t{0});
  nextQueryShareId = ValueOr(json, "nextQueryShareId", "");
}
