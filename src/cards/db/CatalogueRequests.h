#pragma once
#include <functional>
#include <optional>

#include "app/RWGenericRequest.h"
#include "cards/model/RWCardModel.h"
#include "cards/model/RWCollection.h"
#include "cards/model/TQNonCon.h"

// Fetches what changed in a part of the catalogue after a moment, page by page.
class CataloguePagesRequest : public RWGenericRequest {
 public:
  int64_t currentTimestamp = 0;  // asked from here; afterwards, how far the pages that arrived reach
  bool complete = false;         // the last page has arrived

  // What arrived before a failure stays. Reading a page is public for those who have one already.
  Routine FetchPages();
  void ReadPage(const Json& page);

 protected:
  CataloguePagesRequest(const char* path, const char* listName) : path(path), listName(listName) {}
  // Takes the whole page, or throws and takes nothing.
  virtual void ReadEntries(const Json& list, int64_t maxTimestamp) = 0;
  void HandleRequestSuccess(const WebRequest& request) override;
  void HandleRequestError(const WebRequest& request) override;

 private:
  const char* const path;
  const char* const listName;
};

class CardModelDataRequest : public CataloguePagesRequest {
 public:
  CardModelDataRequest() : CataloguePagesRequest("album/cardModels/modifiedAfter/{}", "cardModels") {}
  OrderedMap<int, RWCardModel> cardModels;
  std::vector<int> cmidsToDelete;  // withdrawn

 private:
  void ReadEntries(const Json& list, int64_t maxTimestamp) override;
};

class CollectionDataRequest : public CataloguePagesRequest {
 public:
  CollectionDataRequest() : CataloguePagesRequest("album/collections/modifiedAfter/{}", "collections") {}
  OrderedMap<int, RWCollection> collections;

 private:
  void ReadEntries(const Json& list, int64_t maxTimestamp) override;
};

// The cosmetics that changed after a moment, or all.
class NonConRequest : public RWGenericRequest {
 public:
  std::vector<TQNonCon> nonConsList;
  int64_t currentTimestamp = 0;
  Routine GetNonCons();
  Routine GetModifiedNonCons(int64_t modified);

 private:
  void HandleRequestSuccess(const WebRequest& request) override;
};

// The did-you-know text of a card; empty after a failure.
class CardModelDYKRequest : public RWGenericRequest {
 public:
  std::optional<std::string> text;
  Routine FetchDYKTextForCardModel(std::string code);

 private:
  void HandleRequestSuccess(const WebRequest& request) override;
  void HandleRequestError(const WebRequest& request) override;
};
