#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "account/CustomerManager.h"
#include "engine/core/World.h"
#include "engine/data/TemporaryFolder.h"
#include "launch/AppInitialiser.h"
#include "operator/Operator.h"
#include "services/Services.h"

// An operator in memory whose time is that of the game that runs.
struct TestHost {
  int64_t now = 1'700'000'000'000;
  Operator host{{.now =
                     [this] {
                       if (World::Exists()) now = std::max(now, World::Current().clock.UtcNow());
                       return now;
                     },
                 .passwordCost = PasswordCost::Least}};

  Json Read(const std::string& path) { return host.database.Read(DataPath(path)); }
};

// The game on one device, from its start to its end. One runs at a time.
struct TestGame {
  World world;
  Services& services;
  CustomerManager& manager;
  std::vector<SignInState> states;

  TestGame(TestHost& host, const std::filesystem::path& device)
      : services(
            (world.clock.DriveByHand(host.now), Services::Open(world, {.data = device, .host = &host.host}))),
        manager(*CustomerManager::Instance()) {
    manager.signInCallback = [this](SignInState state) { states.push_back(state); };
    world.scenes.exists = [](const std::string&) { return true; };
    world.scenes.build = [](const std::string&, Object&) {};
    const RoutineHandle launch = manager.StartRoutine(AppInitialiser::Instance()->Run(nullptr));
    EXPECT_TRUE(Until([launch] { return !launch.Running(); })) << "the start never ends";
  }

  bool Until(const std::function<bool()>& condition, double seconds = 120) {
    for (const double end = world.clock.time + seconds; world.clock.time < end; world.Step(0.1)) {
      if (condition()) return true;
    }
    return condition();
  }
  // Returns the state in which it ended.
  SignInState EnterGame() {
    states.clear();
    manager.StartSignIn();
    Until([this] { return !states.empty() && states.back() != SignInState::AUTHENTICATED; });
    return states.empty() ? SignInState::AUTHENTICATED : states.back();
  }
  // Waits for an answer of the sign-in service; returns its message.
  std::string Wait(const std::function<void(SignIn::Done)>& ask) {
    std::string answer = "no answer";
    ask([&](const std::string& message) { answer = message; });
    Until([&] { return answer != "no answer"; });
    return answer;
  }
  SignInState SignInAsGuest() {
    EXPECT_EQ(Wait([this](SignIn::Done done) { services.signIn.AsGuest(std::move(done)); }), "");
    return EnterGame();
  }
  Customer& Player() { return *manager.customer; }
};
