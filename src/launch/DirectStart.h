#pragma once
#include <string>

// Begins with any scene, as a link to it would: the launch screen signs the player in, and goes on to it. On
// a device where nobody has played yet, a guest does. For ./play --scene and for measurements.
struct DirectStart {
  static void OpenScene(const std::string& scene);
};
