#include "ui/navigation/GenericNavBarController.h"

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/popups/HelpPopupController.h"

namespace {
Registered<GenericNavBarController> registered;
}

void GenericNavBarController::Bind(Binder& bind) {
  bind("backButton", backButton)("titleLabel", titleLabel)("currencyContainer", currencyContainer);
  bind("coinsCurrencyContainer", coinsCurrencyContainer)("tradeTokensContainer", tradeTokensContainer);
  bind("generatorsContainer", generatorsContainer);
  bind("helpButton", helpButton);
  bind.Value("title", title).Value("currencies", currencies).Value("helpValue", helpValue);
}

void GenericNavBarController::Awake() {
  SetTitle(title);
  currencyContainer->SetActive(currencies);
  SetHelp(helpValue);
  backButton->clicked.Add(this, &GenericNavBarController::ButtonPressed);
  helpButton->clicked.Add(this, &GenericNavBarController::HelpPressed);
}

void GenericNavBarController::SetTitle(const std::string& newTitle) {
  titleLabel->object().Get<Localised>()->Show(newTitle);
}

void GenericNavBarController::SetHelp(int section) {
  helpValue = section;
  helpButton->object().SetActive(section > 0);
}

void GenericNavBarController::HelpPressed() { HelpPopupController::Open(helpValue); }

void GenericNavBarController::ShowCurrencyContainer(bool forTradeTokens) {
  currencyContainer->SetActive(true);
  coinsCurrencyContainer->SetActive(!forTradeTokens);
  tradeTokensContainer->SetActive(forTradeTokens);
}

void GenericNavBarController::HideCurrencyContainer() {
  ShowCurrencyContainer(false);
  currencyContainer->SetActive(false);
}

void GenericNavBarController::BackPressed() {
  if (backButton->object().ActiveInHierarchy()) backButton->Click();
}

void GenericNavBarController::ButtonPressed() {
  if (!object().Fire("click")) BackButtonPressed();
}

void GenericNavBarController::BackButtonPressed() {
  HomeScreenSceneLoader::Leave(world().scenes.SceneOf(object()));
}
