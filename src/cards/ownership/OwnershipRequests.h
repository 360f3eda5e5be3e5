#pragma once
#include "app/BackendRequest.h"

void UpdateOwnership(const Answer<bool>& updated);

// Those that change what the player owns.
template <class Record>
class OwnershipRequest : public BackendRequest<Record> {
 public:
  using BackendRequest<Record>::BackendRequest;
  const Answer<bool> cardsUpdated;  // after it has succeeded: the counts are right again

 protected:
  void Succeeded() override { UpdateOwnership(cardsUpdated); }
};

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
