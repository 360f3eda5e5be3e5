#pragma once
#include <string>

#include "app/RequestOverlay.h"
#include "engine/core/Object.h"

class AccountOptions;
class LoadingBarView;
class Text;
enum class SignInState;

// The first screen: starts the app, signs the player in, and opens the home screen.
class AppLaunchController : public Component, public RequestOverlay {
 public:
  void Bind(Binder& bind) override;
  void Start() override;
  void OnDestroy() override;

  void ShowErrorView(const std::string& text) override;
  void ShowWaitingView(const std::string& text) override;
  void HideWaitingView() override;

 private:
  // Those phones draw in a simpler way until the player decides otherwise.
  static void DetectOlderiOSDevicesAndSetRenderingMode();

  Ref<LoadingBarView> loadingBar;
  Ref<AccountOptions> signInOptions;
  Ref<Object> notice, signOutButton, retryButton, storeButton;
  Ref<Text> noticeTitle, noticeText;
  std::string problem;  // what the request layer has told of the present failure

  Routine Launch();
  Routine GoOnOnceAnswered();  // without a press
  void SignIn();
  void SignInChanged(SignInState state);
  void PlayerFullyLoaded();
  Routine OpenFirstScene();
  void ShowNotice(const std::string& title, const std::string& text, bool offersSignOut);
  void ShowOnly(Object& part);
  void RetryPressed();
  void SignOutPressed();
};
