#pragma once
#include "engine/core/Answer.h"
#include "store/packs/OpenPackData.h"

// Claims a reward and opens its packs: if (co_await ClaimAndOpen<ClaimLevelRewardRequest>(level)) ...
// A place on the screen is where the pack comes from. Whatever was claimed reaches the player, also when the
// screen is gone by then.
template <class Request, class Id>
Answer<bool> ClaimAndOpen(const Id& id, const std::optional<Rect>& place = {}) {
  const Answer<bool> claimed;
  CanvasOverlay* overlay = CanvasOverlay::Instance();
  Send<Request>(id).Then(overlay, [claimed, place, loading = LoadingView()](const auto& request) {
    if (Customer::Instance()) OpenPackData::Get().place = place;
    OpenPackData::Open(request->succeeded ? request->answer : Reward());
    claimed(request->succeeded);
  });
  return claimed;
}
