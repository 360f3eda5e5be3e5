#pragma once
#include "app/RWGenericRequest.h"
#include "engine/data/Records.h"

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
class SendDeckCodeRequest : public RWGenericRequest {
 public:
  std::string shareCode;
  Routine SendDeckToShare(std::vector<int> cards);

 private:
  void HandleRequestSuccess(const WebRequest& request) override;
};

// The deck under a code. Tells the player itself what is wrong with it.
class GetCommunityDeckRequest : public RWGenericRequest {
 public:
  static constexpr size_t codeLength = 6;
  static bool IsCode(const std::string& text);

  GetCommunityDeckRequest() { supressErrorMessage = true; }
  std::optional<SharedDeck> sharedDeck;
  Routine GetSharedDeck(std::string code);

 private:
  void HandleRequestSuccess(const WebRequest& request) override;
};

class GetCuratedDecksRequest : public RWGenericRequest {
 public:
  std::vector<CuratedDeck> curatedDecks;  // newest first
  Routine GetCuratedDecks();

 private:
  void HandleRequestSuccess(const WebRequest& request) override;
};
