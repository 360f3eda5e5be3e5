#pragma once
#include "engine/platform/Platform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "services/TestWorld.h"

// A world with services, in which parts of the interface can be made and used.
struct InterfaceTest : testing::Test, TestWorld {
  Screen& screen = world->Get<Screen>();

  static void SetUpTestSuite() { InstallPlatform(); }

  template <class T>
  T& Make(const std::string& path) {
    return Templates::Create<T>(path, world->Root());
  }
  void Back() {
    world->backPressed();
    Wait(0.5);
  }
  Object* Shown(const char* name) { return world->Find(name); }
  static std::string TextOf(const Object& object, const char* label) {
    return object.Find(label)->Get<Text>()->GetText();
  }
};
