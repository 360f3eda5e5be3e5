#pragma once

// The game's own page in the store of this device.
struct StorePage {
  static bool Open();  // false when its address isn't known
};
