#pragma once
#include "app/AppStaticData.h"
#include "app/Backend.h"
#include "app/BackendRequest.h"
#include "app/RequestOverlay.h"
#include "services/TestWorld.h"

struct RecordingOverlay : RequestOverlay {
  std::vector<std::string> errors;
  std::string waiting;
  void ShowErrorView(const std::string& text) override { errors.push_back(text); }
  void ShowWaitingView(const std::string& text) override { waiting = text; }
  void HideWaitingView() override { waiting.clear(); }
};

// Exchanges the signed-in account for a session, and nothing else.
struct TestSessions : SessionProvider {
  std::optional<Session> session;
  int exchanges = 0;

  struct Exchange : BackendRequest<Session> {
    explicit Exchange(const std::string& token)
        : BackendRequest(WebRequest::Post("authorisation/session").Body({{"token", token}})) {
      needsSession = false;
    }
  };
  const Session* CurrentSession() const override { return session ? &*session : nullptr; }
  Routine OpenSession() override {
    ++exchanges;
    std::string token;
    Services::Current().signIn.IdToken(false, [&](const std::string& text) { token = text; });
    const auto exchange = co_await Send<Exchange>(token);
    if (!exchange->succeeded) co_return;
    session = exchange->answer;
    session->date = World::Current().clock.UtcNow();
  }
};

struct TestBackend : TestWorld {
  RecordingOverlay overlay;
  TestSessions sessions;

  TestBackend() { Enter(); }
  void Enter() {
    Backend::Current().overlay = &overlay;
    Backend::Current().sessions = &sessions;
    AppStaticData::Get().configuration.baseUrl = services->network->Address();
  }
};
