#include "crafting/CraftingSlot.h"

#include "app/Localised.h"
#include "app/TimerFormatting.h"
#include "crafting/formulas/Generators.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Text.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<CraftingSlot> registered;
}

void CraftingSlot::Bind(Binder& bind) {
  bind("slotImage", slotImage)("borderImage", borderImage)("rarityImage", rarityImage);
  bind("titleLabel", titleLabel)("descriptionLabel", descriptionLabel)("progressLabel", progressLabel);
  bind("startButton", startButton)("runningButtons", runningButtons)("claimButton", claimButton);
  bind("animation", animation)("plus", plus);
  bind.Action("SlotButtonPressed", &CraftingSlot::SlotButtonPressed);
  bind.Action("ViewInProgressCraftForSlot", [this](Object&) { jobPressed(*this); });
  bind.Action("CancelInprogressCraftForSlot", [this](Object&) { cancelPressed(*this); });
  bind.Action("ClaimButtonPressed", &CraftingSlot::ClaimButtonPressed);
}

void CraftingSlot::SetupSlot(const FusionContainer& newContainer) {
  container = newContainer;
  object().SetActive(true);
  Show(Now());
}

CraftingSlot::State CraftingSlot::Now() const {
  if (!container.fusion) return State::Empty;
  return container.fusion->IsReady(world().clock.UtcNow()) ? State::Ready : State::Running;
}

void CraftingSlot::Show(State state) {
  shown = state;
  startButton->SetActive(state == State::Empty);
  runningButtons->SetActive(state == State::Running);
  animation->SetActive(state == State::Running);
  claimButton->object().SetActive(state == State::Ready);
  claimButton->SetInteractable(true);
  rarityImage->object().SetActive(state != State::Empty);
  if (container.fusion) ImageManager::LoadImageForKey(container.fusion->outputImage, rarityImage);
  if (state != State::Running) progressLabel->SetText("");  // else it is up to date in a moment
  ShowLook(state);
}

void CraftingSlot::ShowLook(State state) {
  const bool idle = state == State::Empty && !container.IsFree();
  const auto* generator = Generators::Find(container.fusion ? container.fusion->Generator() : 0);
  slotImage->SetSprite(idle || !generator ? "Crafting/emptyGenerator" : generator->picture);
  plus->SetActive(idle);
  slotImage->color.a = idle ? 0.5f : 1;
  if (generator) animation->GetInChildren<Particles>()->colors = {Color::Hex(generator->stream)};
  borderImage->SetSprite(idle || !generator ? "Crafting/emptyGeneratorBorder" : generator->border);
  const std::string title = state == State::Ready ? "Ready to claim"
                            : container.IsFree()  ? "Free slot"
                            : idle || !generator  ? "Generator slot"
                                                  : generator->title;
  titleLabel->SetText(Localised::Of(title));
  const std::string speed = container.fusion ? container.fusion->timeFactorText : "Speed 1x";
  descriptionLabel->SetText(idle || state == State::Ready ? "" : Localised::Of(speed));
}

void CraftingSlot::Update() {
  if (const State now = Now(); now != shown) Show(now);
  if (shown != State::Running) return;
  const int64_t left = (container.fusion->dateReady - world().clock.UtcNow()) / 1000;
  progressLabel->SetText(TimerFormatting::GetShortFormattedEndDateForSeconds(left));
}

void CraftingSlot::SlotButtonPressed() {
  if (shown == State::Empty) startPressed(*this);
  if (shown == State::Running) jobPressed(*this);
}

void CraftingSlot::ClaimButtonPressed() {
  claimButton->SetInteractable(false);  // until the slots are loaded anew
  claimPressed(*this);
}
