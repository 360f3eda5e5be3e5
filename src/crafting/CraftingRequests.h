#pragma once
#include "app/BackendRequest.h"

// What the backend is asked about protecting cards and fusing them.

// Keeps copies of a card out of crafting, fusion and trades, or lets them go again.
class ProtectionRequest : public BackendRequest<> {
 protected:
  static constexpr int allCopies = 1'000'000;
  ProtectionRequest(WebRequest request, int cmid, int change)
      : BackendRequest(std::move(request)), cmid(cmid), change(change) {}
  void Succeeded() override;

 private:
  const int cmid, change;
};
struct ProtectCardRequest : ProtectionRequest {
  ProtectCardRequest(int cmid, int quantity)
      : ProtectionRequest(WebRequest::Put("album/card/protect/{}/{}", cmid, quantity), cmid, quantity) {}
};
struct ProtectAllCardRequest : ProtectionRequest {
  explicit ProtectAllCardRequest(int cmid)
      : ProtectionRequest(WebRequest::Put("album/card/protect/{}", cmid), cmid, allCopies) {}
};
struct UnprotectCardRequest : ProtectionRequest {
  UnprotectCardRequest(int cmid, int quantity)
      : ProtectionRequest(WebRequest::Put("album/card/unprotect/{}/{}", cmid, quantity), cmid, -quantity) {}
};
struct UnprotectAllCardRequest : ProtectionRequest {
  explicit UnprotectAllCardRequest(int cmid)
      : ProtectionRequest(WebRequest::Put("album/card/unprotect/{}", cmid), cmid, -allCopies) {}
};

// An ingredient of a fusion, and what the player has of it.
struct FusionFormulaCardData {
  int protectedCount = 0;
  int available = 0;
  int required = 0;
  template <class V>
  void Members(V&& v) {
    v("protected", protectedCount);
    v("available", available);
    v("required", required);
  }
};

struct FusionFormulaProduct {
  OrderedMap<int, int> card_model;  // how many of each card
  template <class V>
  void Members(V&& v) {
    v("card_model", card_model);
  }
};

struct FusionFormulaResponse {
  OrderedMap<int, FusionFormulaCardData> card_model;  // the ingredients
  FusionFormulaProduct product;
  template <class V>
  void Members(V&& v) {
    v("card_model", card_model);
    v("product", product);
  }
};

struct GetFusionFormulaRequest : BackendRequest<FusionFormulaResponse> {
  explicit GetFusionFormulaRequest(int formulaId)
      : BackendRequest(WebRequest::Get("fusion/formula/{}", formulaId)) {}
};
