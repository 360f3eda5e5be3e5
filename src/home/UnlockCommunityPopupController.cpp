#include "app/Localised.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/popups/UnlockPopup.h"

namespace {

// That the trading post opens with the player's quests.
class UnlockCommunityPopupController : public UnlockPopup {
 public:
  void Opened() override { Tell(Localised::Of("COMPLETE [NUMBER] QUESTS", 6)); }

 private:
  void GoThere() override { World::Current().scenes.Load("QuestsAndAchievementsScene"); }
};
Registered<UnlockCommunityPopupController> registered;

}  // namespace
