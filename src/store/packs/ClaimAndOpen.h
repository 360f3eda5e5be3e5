#pragma once
#include "engine/core/Answer.h"
#include "store/packs/OpenPackData.h"

// Claims a reward and opens its packs: if (co_await ClaimAndOpen<ClaimLevelRewardRequest>(level)) ...
// Whatever was claimed reaches the player, also when the screen is gone by then.
template <class Request, class Id>
Answer<bool> ClaimAndOpen(const Id& id) {
  const Answer<bool> claimed;
  CanvasOverlay* overlay = CanvasOverlay::Instance();
  Send<Request>(id).Then(overlay, [claimed, loading = LoadingView()](const auto& request) {
    request->succeeded ? OpenPackData::Open(request->answer) : OpenPackData::ScreenGone();  // to none
    claimed(request->succeeded);
  });
  return claimed;
}
