#pragma once
#include "engine/core/Timer.h"
#include "ui/overlay/LeagueRoomNotification.h"

class AvatarHelper;
class Object;
class Text;
struct GameConfig;

// Slides in over the menu screens: somebody waits for a league match who would be a fair opponent. Whoever
// accepts joins the room, chooses a deck and plays.
class LeagueGameNotification : public LeagueRoomNotification {
 public:
  void Offer(const std::string& room, const std::string& custId, const std::string& nickname);
  void CloseNotification() override;

  void Bind(Binder& bind) override;
  void Start() override;
  void Update() override;
  void OnDestroy() override;

 private:
  Ref<Object> container, topInfoContainer, buttons;
  Ref<AvatarHelper> avatarHelper;
  Ref<Text> titleLabel, subtitleLabel;
  std::string roomName;
  Timer closing;
  std::shared_ptr<GameConfig> joining;  // the match, while its room is being entered

  void AcceptGameNotificationButtonPressed();
  void DoNotDisturbButtonPressed();
  void Joined(const std::string& problem);
};
