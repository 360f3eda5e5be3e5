#pragma once
#include "engine/core/Object.h"

class AvatarHelper;
class Localised;
class TarvoRawImage;
class Text;
class VFXXPNotification;

// The home screen, which every other one leads back to. It asks anew for what may have changed, and then lets
// one thing come up by itself: see HomeArrivals.h. Its buttons stand in HomePlaces.h.
class HomeHubController : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<TarvoRawImage> background, leagueBadge;
  Ref<AvatarHelper> avatar;
  Ref<Text> nicknameLabel, levelLabel, rankLabel;
  Ref<Localised> modeLabel;
  Ref<VFXXPNotification> xpNotification;
  Ref<Object> xpFill, leftRail, rightRail, stage, matchButton, rewardsHandPointer;
  std::string shownAvatar;
  Timer seasonEnd;

  void Refresh();
  void AskForLevelRewards();
  Routine ComeIn();
  Routine Arrive(bool hasShown);
  Routine Welcome();
  Routine LeaveForMaintenance();
  void CheckLeagueStatus();
  void FollowLeague();
  void ShowLeague();
  void ShowPlayer();
};
