#include "store/packs/OpenPackCardTutorialController.h"

#include "account/PrefsHelper.h"
#include "app/Localised.h"
#include "cards/model/RWCardModel.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/Popup.h"

namespace {

Registered<OpenPackCardTutorialController> registered;

struct Page {
  const char *title, *text, *icon;
  const char* next = "";  // the page after it
};
const std::map<std::string, Page> pages = {
    {"legendary",
     {"A legendary card!", "The light of a card tells how rare it is. Few shine like this one.",
      "Icons/Star"}},
    {"level", {"A level card", "This card is a reward for reaching a new level.", "Icons/Up"}},
    {"referral",
     {"A friendship card", "This card is a reward for bringing friends into the game.", "Icons/Friends"}},
    {"limited", {"A limited card", "Events and crafting bring this card. Look after it.", "Icons/Clock"}},
    {"fusion",
     {"An ingredient", "Together with others this card can be fused into a new one.", "Icons/Crafting"}},
    {"duplicate",
     {"Another one!", "You own this card already. Spare copies are good for crafting and trading.",
      "Icons/Copy"}},
    {"burn", {"Burn", "A burning card in the hand loses power every turn. Play it soon.", "Icons/Flame"}},
    {"lock", {"Lock", "A locked card can't be played.", "Icons/Lock", "lock 2"}},
    {"lock 2", {"Four locks", "When four cards are locked, all of them come free again.", "Icons/Unlock"}},
    {"return", {"Return", "This ability works when the card goes back into the deck.", "Icons/Refresh"}},
    {"start", {"Start of turn", "This ability works at the start of each turn.", "Icons/Play"}},
};

}  // namespace

std::string OpenPackCardTutorialController::TutorialFor(
    const RWCardModel& card, int copies, const std::function<bool(const std::string& key)>& wasShown) {
  const std::pair<const char*, bool> kinds[] = {{"legendary", card.rarityTier() == CardRarityTier::LEGENDARY},
                                                {"level", card.acquireType == "level"},
                                                {"referral", card.acquireType == "referral"},
                                                {"limited", card.acquireType == "limited"},
                                                {"fusion", card.IsComponent()}};
  for (const auto& [key, suits] : kinds)
    if (suits && !wasShown(key)) return key;
  // Abilities come later, when the player knows the packs.
  if (!wasShown("duplicate")) return copies >= 2 ? "duplicate" : "";

  const auto any = [&](auto member, auto value) {
    return std::ranges::any_of(card.abilities, [&](const Ability& one) { return one.*member == value; });
  };
  const std::pair<const char*, bool> abilities[] = {
      {"burn", any(&Ability::abilityEffect, AbilityEffectEnum::BURN)},
      {"lock", any(&Ability::abilityEffect, AbilityEffectEnum::LOCK)},
      {"return", any(&Ability::abilityTrigger, AbilityTrigger::ON_RECYCLE)},
      {"start", any(&Ability::abilityTrigger, AbilityTrigger::START_OF_TURN)}};
  for (const auto& [key, suits] : abilities)
    if (suits && !wasShown(key)) return key;
  return "";
}

bool OpenPackCardTutorialController::CheckToShowTutorialForCard(const RWCardModel& card) {
  const auto owned = CardSummaryManager::Instance();
  const auto summary = owned ? owned->GetCardSummary(card.id) : nullptr;
  tutorialKeyToShow = TutorialFor(card, summary ? summary->count : 0, &PrefsHelper::CardTutorialShown);
  return HasTutorial();
}

void OpenPackCardTutorialController::ShowTutorialForCard(double delay, std::function<void()> closed) {
  After(delay, [this, closed = std::move(closed)] {
    PrefsHelper::SetCardTutorialShown(tutorialKeyToShow);
    ShowPage(tutorialKeyToShow, closed);
  });
}

void OpenPackCardTutorialController::ShowPage(const std::string& key, std::function<void()> closed) {
  const Page& page = pages.at(key);
  auto& popup = CanvasOverlay::Instance()->Open<Popup>("Packs/CardTutorial");
  popup.object().Find("titleLabel")->Get<Text>()->SetText(Localised::Of(page.title));
  popup.object().Find("tutorialLabel")->Get<Text>()->SetText(Localised::Of(page.text));
  popup.object().Find("icon")->Get<Image>()->SetSprite(page.icon);
  popup.closed.Add(
      [&page, closed = std::move(closed)] { *page.next ? ShowPage(page.next, closed) : closed(); });
}
