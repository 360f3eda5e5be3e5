#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

class Customer;
class LoadingBar;

// What is loaded for a player after the sign-in, in order. A feature adds its line to the list in
// PlayerLoading.cpp. A step that fails is logged, and the chain goes on; but nobody plays with half of what
// they own because the server went away meanwhile: then `Run` ends with
// CustomerManager::NoAnswer.
struct PlayerLoading {
  struct Asked;
  struct Step {
    const char* name;  // for the analytics event "player_loading_step"
    float progress;    // of the loading bar when the step begins
    const char* text;  // shown with it: a localisation key without "LK_"; empty keeps the one before
    Routine (*run)(Customer& customer, const Asked& asked);
  };
  static Routine Run(Customer& customer, Ref<LoadingBar> loadingBar);
};
