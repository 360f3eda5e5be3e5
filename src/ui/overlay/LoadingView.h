#pragma once
#include "ui/overlay/CanvasOverlay.h"

// Covers the screen for as long as it or a copy of it is held, by a routine or by a callback:
//
//   const LoadingView loading;
//   const auto bought = co_await Send<BuyRequest>(product);
//
//   Send<BuyRequest>(product).Then(this, [loading = LoadingView()](const auto& request) { ... });
class LoadingView {
  struct Hold {
    Ref<CanvasOverlay> overlay{CanvasOverlay::Instance()};
    Hold() { overlay->CountLoadingViews(1); }
    ~Hold() {
      if (overlay) overlay->CountLoadingViews(-1);
    }
  };
  std::shared_ptr<Hold> hold = std::make_shared<Hold>();
};
