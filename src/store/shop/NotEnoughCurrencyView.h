#pragma once
#include "ui/popups/Popup.h"

class Image;
class Localised;
class ShopCellV2;
class Text;

// What is missing, and the offers that bring it: the smallest that is enough is lit. Closes by itself once
// the player has enough.
class NotEnoughCurrencyView : public Popup {
 public:
  void SetupViewForNotEnoughTokensForTrade(const std::string& message);
  void SetupCellsForCurrency(const std::string& currencyId, int64_t price);

  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  Ref<Image> currencyIcon;
  Ref<Localised> titleLabel;
  Ref<Text> missingLabel, messageLabel;
  Ref<Object> missingRow, bottomRowsPanel, goToShopButton;
  std::vector<Ref<ShopCellV2>> shopCellsListV2;
  std::string currency;
  int64_t needed = 0;

  void ShowMissing();
  void GoToShopButtonPressed();
};
