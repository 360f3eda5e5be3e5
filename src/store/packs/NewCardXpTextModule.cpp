#include "store/packs/NewCardXpTextModule.h"

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/Tween.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {

Registered<NewCardXpTextModule> registered;

// By tier, from COMMON on.
constexpr const char* colours[] = {"#FFFFFF", "#C06218", "#C4C4C4", "#DEB833", "#E5AA17",
                                   "#FF6701", "#E5AA17", "#F908AA", "#F908AA"};

}  // namespace

void NewCardXpTextModule::Bind(Binder& bind) {
  bind("popupTitleText", popupTitleText)("popupXpText", popupXpText);
}

void NewCardXpTextModule::ShowPopupText(int xpAmount, CardRarityTier rarity) {
  constexpr double delay = 0.5;
  constexpr float angleMax = 35;
  After(delay, [this, rarity] { Popup(*popupTitleText, Localised::Of("Card XP"), rarity, angleMax / 2); });
  After(2 * delay,
        [this, xpAmount, rarity] { Popup(*popupXpText, fmt::format("{}XP", xpAmount), rarity, angleMax); });
}

void NewCardXpTextModule::Popup(Text& model, const std::string& text, CardRarityTier rarity, float angle) {
  Object& popup = model.object().Clone();
  popup.SetActive(true);
  Text& label = *popup.Get<Text>();
  label.SetText(text);
  label.color = Color::Hex(colours[static_cast<size_t>(rarity)]);
  TweenTo(popup, Property::Rotation, (static_cast<float>(Chance().Fraction()) * 2 - 1) * angle, 1);
  TweenTo(label, Property::Opacity, 0, 1).Delay(1).OnComplete([&popup] { popup.Destroy(); });
}
