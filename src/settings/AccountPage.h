#pragma once
#include "engine/core/Object.h"

class Text;
struct SignInAccount;

// How the player signs in, and what can be changed about it. A page of the settings.
class AccountPage : public Component {
 public:
  void Bind(Binder& bind) override;
  void OnEnable() override;

 private:
  Ref<Text> accountLabel, stateLabel;
  Ref<Object> addEmailButton, confirmButton, emailRow, passwordRow, waysCard, ways, addRow;

  void ShowAccount();
  void ShowWays(const SignInAccount& account);
};
