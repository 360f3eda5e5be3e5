#include "collection/decks/DeckBuildingTutorialController.h"

#include "account/Customer.h"
#include "account/PrefsHelper.h"
#include "app/Localised.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "services/Services.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/BasicPopupController.h"

namespace {
Registered<DeckBuildingTutorialController> registered;

struct Step {
  const char* key;
  const char* text;
  bool leadsOn;           // a tap shows the next one
  bool onlyOnceUnlocked;  // it is of no use before
};
constexpr std::array steps{
    Step{"deck_tutorial_1", "These are your decks. Tap one to see its cards and to play with it.", true,
         false},
    Step{"deck_tutorial_2", "The wheel beside a deck's name has all that can be done with it.", true, true},
    Step{"deck_tutorial_3", "Begin a deck of your own with the first tile.", false, true},
    Step{"deck_tutorial_4", "Tap a card to put it into your deck, tap it again to take it out.", true, true},
    Step{"deck_tutorial_5", "Hold a card to read it. Drag it to give it a place of its own.", false, true},
};
constexpr size_t firstOfBuilder = 3;
}  // namespace

void DeckBuildingTutorialController::Start() { CheckCanShowDeckBuildingTutorial(0); }

bool DeckBuildingTutorialController::CheckDeckBuildingLocked() const {
  const Customer* player = Customer::Instance();
  return player && player->leagueGamesPlayed == 0 && player->casualGamesPlayed < 2;
}

void DeckBuildingTutorialController::ShowUnlockPopup() const {
  BasicPopupController::Open(Localised::Of("Deck building is locked"),
                             Localised::Of("Play one league game or two casual games to unlock it."));
}

bool DeckBuildingTutorialController::CanShowTutorials() const {
  const Customer* player = Customer::Instance();
  return player && player->prefs.onboardingComplete &&
         Services::Current().preferences.Has(player->custId + "_show_deck_building_tutorials");
}

void DeckBuildingTutorialController::BuilderOpened() { CheckCanShowDeckBuildingTutorial(firstOfBuilder); }

void DeckBuildingTutorialController::CheckCanShowDeckBuildingTutorial(size_t step) {
  if (!CanShowTutorials()) return;
  for (; step < steps.size(); ++step) {
    if (steps[step].onlyOnceUnlocked && CheckDeckBuildingLocked()) return;
    if (!PrefsHelper::DeckBuildingTutorialShown(steps[step].key)) break;
    if (!steps[step].leadsOn) return;
  }
  constexpr double pause = 0.6;
  if (step < steps.size()) After(pause, [this, step] { DisplayTutorial(step); });
}

void DeckBuildingTutorialController::DisplayTutorial(size_t step) {
  PrefsHelper::SetDeckBuildingTutorialShown(steps[step].key);
  auto& popup = CanvasOverlay::Instance()->Open<Popup>("DeckBuilding/DeckTutorial");
  popup.object().Find("tutorialLabel")->Get<Text>()->SetText(Localised::Of(steps[step].text));
  if (steps[step].leadsOn)
    popup.closed.Add(this, [this, step] { CheckCanShowDeckBuildingTutorial(step + 1); });
}
