#pragma once
#include <string>

#include "ui/navigation/BackHandler.h"

class Button;
class Text;

// The bar at the top of a screen: the way back, the title, balances. Its parts may be shown and hidden
// freely.
//
//   <Template src="GenericNavBarController" title="Shop" currencies="true"/>
//
// The way back leads to the screen below, else home. A screen that wants its say names an action:
// click="NavBarBackButtonPressed". With helpValue="5" a button opens the help pages of that section.
class GenericNavBarController : public BackHandler {
 public:
  GenericNavBarController() : BackHandler(Rank::NavigationBar) {}

  Ref<Button> backButton;
  Ref<Text> titleLabel;
  Ref<Object> currencyContainer, coinsCurrencyContainer, tradeTokensContainer, generatorsContainer;

  void SetTitle(const std::string& title);  // by localisation key, without "LK_"
  void ShowCurrencyContainer(bool forTradeTokens);
  void HideCurrencyContainer();
  void SetHelp(int section);  // a HelpPopupController::Section; 0 for none
  void BackButtonPressed();

  void Bind(Binder& bind) override;
  void Awake() override;
  void BackPressed() override;

 private:
  std::string title;
  bool currencies = false;
  int helpValue = 0;
  Ref<Button> helpButton;
  void HelpPressed();
  void ButtonPressed();
};
