#pragma once
#include "matches/challenges/CustomRulesSlideViewController.h"
#include "matches/challenges/TQFriendChallenge.h"
#include "social/avatars/AvatarHelper.h"
#include "ui/overlay/NotificationBlock.h"
#include "ui/popups/Popup.h"

// A friend asks for a battle: the player accepts, declines, or looks at the rules first. Who doesn't answer
// in time declines.
class FriendChallengeRecievedPopup : public Popup {
 public:
  FriendChallengeRecievedPopup() { outlivesScreen = true; }
  static void Open(const TQFriendChallenge& challenge);

  void AcceptButtonPressed();
  void DeclineButtonPressed();
  void RulesButtonPressed();

  void Bind(Binder& bind) override;
  void Opened() override;
  void Hidden() override;
  void BackPressed() override;

 private:
  const NotificationBlock undisturbed;
  Ref<AvatarHelper> avatarHelper;
  Ref<Text> titleLabel, usernameLabel, timerLabel;
  Ref<Object> challengeView, answerButtons, loadingSpinner;
  Ref<CustomRulesSlideViewController> rulesSlideViewController;
  TQFriendChallenge challengeRequest;
  RoutineHandle timer;
  bool joining = false, joined = false;

  Routine DeclineBattleRequestTimer();
  Routine Accept();
};
