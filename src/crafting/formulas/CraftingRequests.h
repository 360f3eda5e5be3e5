#pragma once
#include "app/BackendRequest.h"
#include "cards/ownership/OwnershipRequests.h"
#include "crafting/formulas/CraftingRecords.h"

// What the backend is asked about crafting and fusing cards.

// An ingredient of a fusion, and what the player has of it.
struct FusionFormulaCardData {
  int protectedCount = 0;
  int available = 0;
  int required = 0;
  int require_extra = 0, require_extra_mandatory = 0;
  template <class V>
  void Members(V&& v) {
    v("require_extra", require_extra);
    v("require_extra_mandatory", require_extra_mandatory);
    v("protected", protectedCount);
    v("available", available);
    v("required", required);
  }
};

struct FusionFormulaProduct {
  OrderedMap<int, int> card_model;  // how many of each card
  OrderedMap<std::string, Json> currency;
  template <class V>
  void Members(V&& v) {
    v("currency", currency);
    v("card_model", card_model);
  }
};

struct FusionFormulaResponse {
  OrderedMap<int, FusionFormulaCardData> card_model;  // the ingredients
  FusionFormulaProduct product;
  OrderedMap<std::string, Json> currency, earlyCompletionCost;
  template <class V>
  void Members(V&& v) {
    v("currency", currency);
    v("earlyCompletionCost", earlyCompletionCost);
    v("card_model", card_model);
    v("product", product);
  }
};

struct GetFusionFormulaRequest : BackendRequest<FusionFormulaResponse> {
  explicit GetFusionFormulaRequest(int formulaId)
      : BackendRequest(WebRequest::Get("fusion/formula/{}", formulaId)) {}
};

// --- Crafting ---

// The player's slots in the order in which they are shown: the free one, jobs by the time at which they are
// ready, then the empty ones. Kept in the Customer.
struct CraftingSlots {
  std::vector<FusionContainer> containersList;
  Event<> heard;  // of them, from the operator
  int ReadyCount(int64_t now) const;
  bool HasJob() const;  // ready or not
  bool HasRoom(int generator) const;
  bool Holds(int fusionID) const;
  void Take(std::vector<FusionContainer> containers);
  void Empty(int fusionID);  // claimed or stopped
};

struct CraftingFusionContainersRequest : BackendRequest<std::vector<FusionContainer>> {
  CraftingFusionContainersRequest() : BackendRequest(WebRequest::Get("fusion/containers/")) {}
  void Succeeded() override;
};

struct FusionMatchRequest : BackendRequest<FusionMatchResponse> {
  explicit FusionMatchRequest(const std::vector<std::string>& codes)
      : BackendRequest(WebRequest::Post("fusion/match/").Body({{"cards", codes}}).ChangesNothing()) {}
};

struct CraftingFusionStartRequest : OwnershipRequest<StartFusionResponse> {
  // Without a generator it goes into the free slot.
  CraftingFusionStartRequest(int formulaID, const std::vector<std::string>& codes, int generator);
};

struct ClaimFusionRequest : OwnershipRequest<ClaimFusionResponse> {
  explicit ClaimFusionRequest(int fusionID)
      : OwnershipRequest(WebRequest::Put("fusion/claim/{}", fusionID)) {}
};

struct CancelFusionRequest : OwnershipRequest<Json> {
  explicit CancelFusionRequest(int fusionID)
      : OwnershipRequest(WebRequest::Delete("fusion/cancel/{}", fusionID)) {}
};

struct FusionListRequest : BackendRequest<std::vector<Fusion>> {
  FusionListRequest() : BackendRequest(WebRequest::Get("fusion/list/")) { isQuiet = true; }
};

// Makes a fusion card out of the ingredients of its formula, if they are still those that the player saw.
struct StartFusionRequest : OwnershipRequest<StartFusionResponse> {
  StartFusionRequest(int formulaID, const FusionFormulaResponse& seen);
};
