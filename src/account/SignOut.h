#pragma once

// Signs out once the player is sure. A guest is warned: nobody can bring a guest's cards back.
struct SignOut {
  static void Ask();
};
