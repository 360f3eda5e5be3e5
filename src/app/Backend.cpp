#include "app/Backend.h"

#include "app/Localised.h"
#include "app/RequestOverlay.h"
#include "engine/core/World.h"

Backend& Backend::Current() { return World::Current().Get<Backend>(); }

Routine Backend::EnsureSession(std::string refused) {
  if (exchange.Running()) {
    co_await Until(exchange);
    co_return;
  }
  if (!sessions) co_return;
  World& world = World::Current();
  const Session* session = sessions->CurrentSession();
  if (session && session->Usable(world.clock.UtcNow()) && session->token != refused) co_return;
  exchange = world.routines.Start(sessions->OpenSession());
  if (exchange.Running()) co_await Until(exchange);
}

void Backend::Settle(const std::string& path) {
  std::erase_if(unclearRequests,
                [&](const auto& request) { return request.first.find(" " + path) != std::string::npos; });
}

void Backend::GiveUpWaiting(double since) {
  givenUpFrom = since;
  givenUpAt = World::Current().clock.time;
}

void Backend::WaitForConnection(bool waiting) {
  const bool wasWaiting = waitingRequests > 0;
  waitingRequests += waiting ? 1 : -1;
  if (!overlay || wasWaiting == (waitingRequests > 0)) return;
  if (waiting) {
    overlay->ShowWaitingView(Localised::Of("No internet connection detected. Waiting to reconnect."));
  } else {
    overlay->HideWaitingView();
  }
}

WaitingForConnection::WaitingForConnection() { Backend::Current().WaitForConnection(true); }
WaitingForConnection::~WaitingForConnection() {
  if (World::Exists()) Backend::Current().WaitForConnection(false);
}
