#pragma once
#include <optional>

#include "app/BackendRequest.h"
#include "cards/model/RWCardModel.h"
#include "cards/model/RWCollection.h"
#include "cards/model/TQNonCon.h"

// Fetches what changed in a part of the catalogue after a moment, page by page.
class CataloguePagesRequest {
 public:
  std::string language;          // of all pages
  int64_t currentTimestamp = 0;  // asked from here; afterwards, how far the pages that arrived reach
  bool complete = false;         // the last page has arrived

  void Ask();  // for the first page, before FetchPages has to wait for it
  // What arrived before a failure stays. Reading a page is public for those who have one already.
  Routine FetchPages();
  void ReadPage(const Json& page);

 protected:
  ~CataloguePagesRequest() = default;
  explicit CataloguePagesRequest(const char* listName) : listName(listName) {}
  // Takes the whole page, or throws and takes nothing.
  virtual void ReadEntries(const Json& list, int64_t maxTimestamp) = 0;

 private:
  const char* const listName;  // part of the path, too
  struct PageRequest;
  std::optional<Sent<PageRequest>> asked;
};

class CardModelDataRequest : public CataloguePagesRequest {
 public:
  CardModelDataRequest() : CataloguePagesRequest("cardModels") {}
  OrderedMap<int, RWCardModel> cardModels;
  std::vector<int> cmidsToDelete;  // withdrawn

 private:
  void ReadEntries(const Json& list, int64_t maxTimestamp) override;
};

class CollectionDataRequest : public CataloguePagesRequest {
 public:
  CollectionDataRequest() : CataloguePagesRequest("collections") {}
  OrderedMap<int, RWCollection> collections;

 private:
  void ReadEntries(const Json& list, int64_t maxTimestamp) override;
};

// The cosmetics that changed after a moment, or all.
struct NonConRequest : BackendRequest<std::vector<TQNonCon>> {
  explicit NonConRequest(int64_t modified = 0, const std::string& language = {})
      : BackendRequest(
            (modified > 0 ? WebRequest::Get("noncon/modifiedAfter/{}", modified) : WebRequest::Get("noncon"))
                .In(language)) {}
  void Read(const Json& json) override;
};

// The keys of the cosmetics that the player owns beside those that everybody has.
struct NonConOwnedRequest : BackendRequest<std::vector<std::string>> {
  NonConOwnedRequest() : BackendRequest(WebRequest::Get("noncon/owned")) {}
  void Succeeded() override;
};

// The did-you-know text of a card. It is kept with it, unless the player has changed the language meanwhile.
struct CardModelDYKRequest : BackendRequest<std::string> {
  explicit CardModelDYKRequest(const RWCardModel& card);
  void Succeeded() override;

 private:
  const int card;
  const std::string language;
};
