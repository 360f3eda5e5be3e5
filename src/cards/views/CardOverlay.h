#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

// The numbers and the ability on a card's face. In a battle the numbers follow what abilities do.
class CardOverlay : public Component {
 public:
  Ref<Text> powerText, energyText;
  Ref<Image> powerImage, energyImage;
  Ref<Image> abilityLozenge;
  Ref<Text> abilityTitle, abilityDescription;
  Ref<Image> abilitySign;  // on small cards: when the ability works

  CardModel cardModel;
  int currentPower = 0, currentEnergy = 0;
  float startPower = 0, endPower = 0;  // of the running or last change of power
  bool owned = true;
  bool inGameMode = false;  // changes of power are counted through
  bool willNotResizeAbilityText = false;

  virtual void LayoutForCardModel(CardModel card);
  virtual void ResetValues();
  virtual void SetPowerLabel(int power);
  virtual void SetEnergy(int energy);
  bool ShowsAbility() const { return abilityLozenge && abilityLozenge->object().ActiveSelf(); }
  void SetPower(int power);
  void ShowAbilityTitleAndDescription();
  void HideAbilityTitleAndDescription();

  // An ability's text with pictures in place of its tokens: ":power:".
  static std::string WithIcons(std::string abilityText);

  void Bind(Binder& bind) override;
  void OnEnable() override { FitTexts(); }
  void OnRectChanged() override { FitTexts(); }
  void Update() override;

 private:
  static constexpr float lerpDuration = 0.5f;
  bool isLerping = false;
  float lerpTime = 0;

  void ShowAbility();
  void FitTexts();
};
