#pragma once

class CustomerManager;

// Signs out once the player is sure. A guest is warned: nobody can bring a guest's cards back.
struct SignOut {
  static void Ask();
  static void Ask(void (CustomerManager::*leave)());
};
