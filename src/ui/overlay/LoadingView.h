#pragma once
#include "app/Backend.h"
#include "engine/core/Answer.h"
#include "engine/core/World.h"
#include "ui/overlay/CanvasOverlay.h"

// Covers the screen for as long as it or a copy of it is held, by a routine or by a callback:
//
//   const LoadingView loading;
//   const auto bought = co_await Send<BuyRequest>(product);
//
//   Send<BuyRequest>(product).Then(this, [loading = LoadingView()](const auto& request) { ... });
//
// When the player goes back from it, the requests made meanwhile fail. Any other answer is awaited so:
//
//   co_await loading.For(decks);
//   if (decks.Ready()) ...
class LoadingView {
  struct Hold {
    Ref<CanvasOverlay> overlay{CanvasOverlay::Instance()};
    Hold() { overlay->CountLoadingViews(1); }
    ~Hold() {
      if (overlay) overlay->CountLoadingViews(-1);
    }
  };
  std::shared_ptr<Hold> hold = std::make_shared<Hold>();
  double since = World::Current().clock.time;

 public:
  bool IsLeft() const { return Backend::Current().HasGivenUp(since); }
  template <class T>
  Wait For(const Answer<T>& answer) const {
    return Until([since = since, answer] { return answer.Ready() || Backend::Current().HasGivenUp(since); });
  }
};
