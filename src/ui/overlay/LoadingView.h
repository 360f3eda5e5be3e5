#pragma once
#include "ui/overlay/CanvasOverlay.h"

// Shows the loading view for as long as a routine holds it, also when that ends with its screen.
struct LoadingView {
  LoadingView() { CanvasOverlay::Instance()->ShowLoadingView(); }
  ~LoadingView() {
    if (CanvasOverlay* overlay = World::Exists() ? CanvasOverlay::Instance() : nullptr)
      overlay->HideLoadingView();
  }
  LoadingView(const LoadingView&) = delete;
};
