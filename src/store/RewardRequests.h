#pragma once
#include <vector>

#include "app/BackendRequest.h"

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

// Redeems a promo code. Who asks says what is wrong with it.
struct ClaimPromoCodeRequest : BackendRequest<CodeReward> {
  explicit ClaimPromoCodeRequest(const std::string& code)
      : BackendRequest(WebRequest::Get("rewards/redeem/{}", code).ChangesSomething()) {
    supressErrorMessage = true;
  }
  void Succeeded() override;
};
