#pragma once
#include "cards/model/CardRarity.h"
#include "engine/core/Object.h"

class Text;

// Floats what a card is worth above it, in the colour of its rarity.
class NewCardXpTextModule : public Component {
 public:
  void ShowPopupText(int xpAmount, CardRarityTier rarity);

  void Bind(Binder& bind) override;

 private:
  Ref<Text> popupTitleText, popupXpText;

  void Popup(Text& model, const std::string& text, CardRarityTier rarity, float angle);
};
