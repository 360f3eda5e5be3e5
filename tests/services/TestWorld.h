#pragma once
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/data/TemporaryFolder.h"
#include "operator/Operator.h"
#include "services/Services.h"

constexpr int64_t testStart = 1'700'000'000'000;

// The game's services over an operator in the same process, with time driven by hand. The operator outlives
// each start of the game.
struct TestWorld {
  TemporaryFolder folder;
  int64_t operatorLead = 0;  // milliseconds by which the operator's clock is ahead
  Operator host{
      {.now =
           [this] { return (World::Exists() ? World::Current().clock.UtcNow() : testStart) + operatorLead; },
       .passwordCost = PasswordCost::Least}};
  std::unique_ptr<World> world;
  Services* services = nullptr;

  TestWorld() { Start(); }
  void Start() {
    const int64_t now = world ? world->clock.UtcNow() : testStart;
    world.reset();
    world = std::make_unique<World>();
    world->clock.DriveByHand(now);
    services = &Services::Open(*world, {.data = folder.path / "game", .host = &host});
  }

  void Wait(double seconds) { world->Run(seconds, 0.1); }
  // Steps until something is so; fails after a long time.
  template <class Condition>
  void WaitUntil(Condition condition, double longest = 60) {
    for (double end = world->clock.time + longest; !condition(); world->Step(0.1))
      ASSERT_LT(world->clock.time, end) << "it never happens";
  }
  void SignInAsGuest() {
    SignInThrough([this](SignIn::Done done) { services->signIn.AsGuest(std::move(done)); });
  }
  // Another player than the guest of this device.
  void SignInAsEve() {
    SignInThrough(
        [this](SignIn::Done done) { services->signIn.WithProvider("google", "Eve", std::move(done)); });
  }
  void SignInThrough(const std::function<void(SignIn::Done)>& way) {
    bool done = false;
    way([&](const std::string& message) {
      EXPECT_EQ(message, "");
      done = true;
    });
    WaitUntil([&] { return done; });
  }
};
