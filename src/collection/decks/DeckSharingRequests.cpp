#include "collection/decks/DeckSharingRequests.h"

#include "app/LocalisationManager.h"
#include "ui/overlay/CanvasOverlay.h"

void CuratedDeck::AfterJson() {
  const Json* named = attributes.Find("assets");
  if (named && named->is_object()) assets = FromJson<OrderedMap<std::string, Json>>(*named);
}

Routine SendDeckCodeRequest::SendDeckToShare(std::vector<int> cards) {
  co_await MakeRequestWithBody(WebRequest::Post("battle/deck/community/"), ToJson(cards));
}

void SendDeckCodeRequest::HandleRequestSuccess(const WebRequest& request) {
  shareCode = ValueOr(ParseJson(request.text), "share_id", "");
  if (shareCode.empty()) throw DataError("no code for the deck");
}

bool GetCommunityDeckRequest::IsCode(const std::string& text) {
  return text.size() == codeLength &&
         std::ranges::all_of(text, [](unsigned char c) { return std::isalnum(c); });
}

Routine GetCommunityDeckRequest::GetSharedDeck(std::string code) {
  constexpr int malformed = 535, unknown = 530;
  if (IsCode(code)) {
    co_await MakeRequest(WebRequest::Get(AddressPath("battle/deck/community/{}", code)));
    if (succeeded) co_return;
  } else {
    error.code = malformed;
  }
  CanvasOverlay::ShowErrorMessage(
      error.code == malformed ? LocalisationManager::GetLocalisedText("LK_Invalid deck share code")
      : error.code == unknown ? LocalisationManager::GetLocalisedText("LK_The provided deck share code doe")
                              : GetErrorMessage(error));
}

void GetCommunityDeckRequest::HandleRequestSuccess(const WebRequest& request) {
  sharedDeck = FromJson<SharedDeck>(ParseJson(request.text));
}

Routine GetCuratedDecksRequest::GetCuratedDecks() {
  co_await MakeRequest(WebRequest::Get("battle/deck/curated/?pageSize=100&shouldSortByCreateDate=true"));
}

void GetCuratedDecksRequest::HandleRequestSuccess(const WebRequest& request) {
  const Json answer = ParseJson(request.text);
  if (const Json* decks = FindMember(answer, "decks"))
    curatedDecks = FromJson<std::vector<CuratedDeck>>(*decks);
  std::ranges::stable_sort(curatedDecks, std::greater(), &CuratedDeck::create_date);
}
