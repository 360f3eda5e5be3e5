#include "social/profiles/SelectBackgroundView.h"

#include <algorithm>

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "social/avatars/PlayerNonconImageLoader.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/SingleSelectPopup.h"

namespace {

Registered<SelectBackgroundView> registered;

constexpr struct {
  int seconds;
  const char* name;
} frequencies[] = {{PlayerNonconImageLoader::OneHour, "Every hour"},
                   {PlayerNonconImageLoader::SixHours, "Every 6 hours"},
                   {PlayerNonconImageLoader::OneDay, "Every 24 hours"}};

// One that isn't offered shows as a day.
size_t CurrentFrequency() {
  const int seconds = PlayerNonconImageLoader::GetBackgroundRotationFrequency();
  const auto* found =
      std::ranges::find(frequencies, seconds, [](const auto& option) { return option.seconds; });
  return std::min<size_t>(found - frequencies, std::size(frequencies) - 1);
}

}  // namespace

SelectBackgroundView::SelectBackgroundView()
    : ChoicePicker({"background", "Pickers/BackgroundRow", 520, "Premium themes", "Classic themes"}) {}

SelectBackgroundView& SelectBackgroundView::Open() {
  return CanvasOverlay::Instance()->Open<SelectBackgroundView>("Pickers/SelectBackgroundView");
}

void SelectBackgroundView::Bind(Binder& bind) {
  BindList(bind);
  bind("bgImage", bgImage)("bgImageBefore", bgImageBefore)("frequencyButton", frequencyButton);
  bind("rotateBackgroundsToggle", rotateBackgroundsToggle)("frequencyLabel", frequencyLabel);
  bind.Action("RotateBackgroundsTogglePressed", &SelectBackgroundView::RotateBackgroundsTogglePressed);
  bind.Action("FrequencyPressed", &SelectBackgroundView::FrequencyPressed);
}

void SelectBackgroundView::Opened() {
  ShowCurrent();
  rotateBackgroundsToggle->SetOnQuietly(PlayerNonconImageLoader::RotatesBackgrounds());
  ShowFrequency();
  StartRoutine(Load());
}

Answer<std::vector<std::string>> SelectBackgroundView::Everybodys() {
  const Answer<std::vector<std::string>> keys;
  keys(PlayerNonconImageLoader::BackgroundsOfEverybody());
  return keys;
}

void SelectBackgroundView::ShowPicture(const Choice& choice, TarvoRawImage& picture) {
  PlayerNonconImageLoader::LoadSmallBackgroundImage(choice.key, picture);
}

ChoiceView::Mark SelectBackgroundView::MarkOf(const Choice& choice) const {
  return choice.IsOwn() && PlayerNonconImageLoader::IsChosen(choice.key) ? ChoiceView::Mark::Chosen
                                                                         : ChoiceView::Mark::None;
}

void SelectBackgroundView::Choose(ChoiceView& pressed) {
  PlayerNonconImageLoader::Choose(pressed.choice.key);
  ShowCurrent();
  ShowMarks();
}

// The new scenery comes in over the old one.
void SelectBackgroundView::ShowCurrent() {
  const std::string key = PlayerNonconImageLoader::GetHomeScreenBackgroundKey();
  if (std::exchange(shown, key) == key) return;
  bgImageBefore->CopyTextureFromImage(*bgImage);
  bgImageBefore->color.a = bgImage->color.a;
  PlayerNonconImageLoader::LoadBgImageWithKey(key, *bgImage);
  KillTweens(bgImage);
  bgImage->color.a = 0;
  TweenTo(bgImage, Property::Opacity, 1, 0.4);
}

// --- Taking turns ---

void SelectBackgroundView::RotateBackgroundsTogglePressed() {
  PlayerNonconImageLoader::SetRotatesBackgrounds(rotateBackgroundsToggle->IsOn());
  ShowFrequency();
  ShowMarks();
}

void SelectBackgroundView::ShowFrequency() {
  frequencyButton->SetInteractable(PlayerNonconImageLoader::RotatesBackgrounds());
  frequencyLabel->SetText(Localised::Of(frequencies[CurrentFrequency()].name));
}

void SelectBackgroundView::FrequencyPressed() {
  auto& popup = CanvasOverlay::Instance()->Open<SingleSelectPopup>("SingleSelectPopup");
  popup.SetTitle(Localised::Of("Change by itself"));
  std::vector<std::string> names;
  for (const auto& option : frequencies) names.push_back(Localised::Of(option.name));
  popup.SetOptions(names);
  popup.selectedIndex = static_cast<int>(CurrentFrequency());
  popup.optionPressed.Add(this, [this](int index) {
    PlayerNonconImageLoader::SetBackgroundRotationFrequency(frequencies[index].seconds);
    ShowFrequency();
  });
}
