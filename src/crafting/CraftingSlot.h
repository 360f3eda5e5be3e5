#pragma once
#include "crafting/formulas/CraftingRecords.h"
#include "engine/core/Object.h"

class Button;
class Image;
class TarvoRawImage;
class Text;

// A crafting slot: empty, with a card in the making and the time that is left, or with one to claim.
class CraftingSlot : public Component {
 public:
  FusionContainer container;
  Event<CraftingSlot&> startPressed, jobPressed, cancelPressed, claimPressed;

  void SetupSlot(const FusionContainer& newContainer);

  void Bind(Binder& bind) override;
  void Update() override;

 private:
  enum class State { Empty, Running, Ready };
  State shown = State::Empty;
  Ref<Image> slotImage, borderImage;
  Ref<TarvoRawImage> rarityImage;
  Ref<Text> titleLabel, descriptionLabel, progressLabel;
  Ref<Object> startButton, runningButtons, animation, plus;
  Ref<Button> claimButton;

  State Now() const;
  void Show(State state);
  void ShowLook(State state);
  void SlotButtonPressed();
  void ClaimButtonPressed();
};
