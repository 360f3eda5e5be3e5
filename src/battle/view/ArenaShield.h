#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

// Hangs from a round's token while it is looked at: the arena, and what its cards gain.
class ArenaShield : public Component {
 public:
  void SetArena(int round, const std::string& arenaKey, int64_t boostValue);  // rounds from 1
  void SetInfo(const std::string& line);  // below: a featured collection, later the score
  void Toggle();

  void Bind(Binder& bind) override;

 private:
  Ref<Image> arenaShield;
  Ref<Text> arenaName, arenaBoost, roundNumber, infoText;
};
