#pragma once
#include "account/CreateNickname.h"

// Lets a player who is still called a guest choose a face and a name. Whoever leaves goes on there next time.
class OnboardingController : public Component {
 public:
  enum Step { Avatar = 0, Nickname = 1, Done = 2 };

  void UpdateTutorialStep(int step);
  void CloseScene();

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<Object> avatarObject, nicknameObject;

  void UpdateViewsForCurrentStep(int step);
};

class OnboardingCreateNickname : public CreateNickname {
 public:
  void ShowError(const std::string& text) override;
  void BackPressed() override { NotNowPressed(); }
  void Bind(Binder& bind) override;
  void Opened() override;

 private:
  Ref<Object> hintLabel, avatarImage;

  void NicknameValueChangeCheck() override { ClearError(); }
  void NotNowPressed();
};
