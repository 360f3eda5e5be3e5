#pragma once
#include <functional>
#include <string>

#include "engine/core/Routine.h"

class LoadingBar;

// Fetches the environment's public status node, which replaces the public values and the overrides of remote
// settings.
class PublicDataRequest {
 public:
  enum class Outcome { Ready, Maintenance, UpdateNeeded, Unanswered, NoRoom, Failed };
  Outcome outcome = Outcome::Failed;
  std::string Message() const;  // for the player, when it isn't Ready

  Routine Fetch();
  // `done` hears true only for Ready. The loading bar may be null.
  static Routine FetchEnvironmentPublicData(LoadingBar* loadingBar, std::function<void(bool)> done);
};
