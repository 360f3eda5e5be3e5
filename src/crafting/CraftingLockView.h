#pragma once
#include "engine/core/Object.h"

class LoadingBar;
class Text;

// Covers the crafting screen until the player has enough spare cards, unless something is being crafted.
class CraftingLockView : public Component {
 public:
  static int RequiredDuplicates();
  static bool IsOpen();

  void Initialise();  // shows how many there are

  void Bind(Binder& bind) override;

 private:
  Ref<LoadingBar> progressBar;
  Ref<Text> unlockLabel;
};

// A padlock beside what leads to crafting, for as long as it is locked.
class CraftingLockIcon : public Component {
 public:
  void Bind(Binder& bind) override;
  void OnEnable() override;

 private:
  Ref<Object> lock;
};
