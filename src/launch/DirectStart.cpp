#include "launch/DirectStart.h"

#include "engine/core/World.h"
#include "links/DynamicLinkHandler.h"
#include "services/Services.h"

void DirectStart::OpenScene(const std::string& scene) {
  const auto launch = [scene](const std::string& problem) {
    if (!problem.empty()) LogError("No guest can play: {}", problem);
    DynamicLinkHandler::Get().GoTo(scene);
    World::Current().scenes.Load("AppLaunchScene");
  };
  SignIn& accounts = Services::Current().signIn;
  accounts.Account() ? launch("") : accounts.AsGuest(launch);
}
