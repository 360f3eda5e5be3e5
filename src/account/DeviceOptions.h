#pragma once

// The running game takes over what the device remembers of how the player wants it: after the launch, before
// a battle, and whenever a switch has changed.
struct DeviceOptions {
  static void Apply();
};
