#pragma once
#include "app/BackendRequest.h"

// A deck that another player shares by a code.
struct SharedDeck {
  std::vector<int> card_models;  // by slot
  int64_t customerId = 0;
  std::string nickname;
  int64_t createDate = 0, modifiedDate = 0;

  template <class V>
  void Members(V&& v) {
    v("deckShareJsonArray", card_models);
    v("custId", customerId);
    v("nickname", nickname);
    v("createDate", createDate);
    v("modifiedDate", modifiedDate);
  }
};

// A deck that the operator recommends.
struct CuratedDeck {
  int64_t share_id = 0;
  std::string title, description, creator, creator_info;
  std::vector<int> card_models;
  int64_t create_date = 0, modified_date = 0;  // epoch milliseconds
  OrderedMap<std::string, Json> assets, attributes;

  template <class V>
  void Members(V&& v) {
    v("share_id", share_id);
    v("title", title);
    v("description", description);
    v("creator", creator);
    v("creator_info", creator_info);
    v("card_models", card_models);
    v("create_date", create_date);
    v("modified_date", modified_date);
    v("assets", assets);
    v("attributes", attributes);
  }
  void AfterJson();
};

// Asks for a code under which others find these cards.
struct SendDeckCodeRequest : BackendRequest<std::string> {
  explicit SendDeckCodeRequest(const std::vector<int>& cards)
      : BackendRequest(WebRequest::Post("battle/deck/community/").Body(ToJson(cards))) {}
  void Read(const Json& json) override;
};

// The deck under a code.
struct GetCommunityDeckRequest : BackendRequest<SharedDeck> {
  static bool IsCode(const std::string& text);  // letters and digits, as many as a code has

  explicit GetCommunityDeckRequest(const std::string& code)
      : BackendRequest(WebRequest::Get("battle/deck/community/{}", code)) {
    supressErrorMessage = true;
  }
  std::string ErrorText() const;  // why there is none
};

struct GetCuratedDecksRequest : BackendRequest<std::vector<CuratedDeck>> {  // newest first
  GetCuratedDecksRequest()
      : BackendRequest(WebRequest::Get("battle/deck/curated/?pageSize=100&shouldSortByCreateDate=true")) {}
  void Read(const Json& json) override;

  // Where the next page begins.
  int64_t nextQueryDateMillis = 0;
  std::string nextQueryShareId;
};

struct GetCuratedDeckCodeRequest : BackendRequest<CuratedDeck> {
  explicit GetCuratedDeckCodeRequest(const std::string& code)
      : BackendRequest(WebRequest::Get("battle/deck/curated/{}", code)) {}
};
