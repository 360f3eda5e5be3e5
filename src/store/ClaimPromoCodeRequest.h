#pragma once
#include <string>
#include <vector>

#include "app/RWGenericRequest.h"
#include "engine/data/OrderedMap.h"

// What a promo code brings.
struct CodeReward {
  struct Pack {
    std::string mid;               // the pack's model
    std::vector<std::string> ids;  // of the packs granted
    template <class V>
    void Members(V&& v) {
      v("mid", mid);
      v("ids", ids);
    }
  };
  std::vector<Pack> packs;
  OrderedMap<std::string, Json> currency;  // by currency id
  std::vector<Json> cards;                 // each with its card model as "mid"
  template <class V>
  void Members(V&& v) {
    v("packs", packs);
    v("currency", currency);
    v("cards", cards);
  }
};

class ClaimPromoCodeRequest : public RWGenericRequest {
 public:
  CodeReward rewardResponse;

  Routine ClaimPromoCode(std::string code);

 protected:
  void HandleRequestSuccess(const WebRequest& request) override;
};
