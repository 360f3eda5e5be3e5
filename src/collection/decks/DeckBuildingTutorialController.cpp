#include "collection/decks/DeckBuildingTutorialController.h"

#include "account/Customer.h"
#include "account/PrefsHelper.h"
#include "app/Localised.h"
#include "cards/lists/CardManagerRowCellView.h"
#include "collection/decks/DeckBuildingCollectionView.h"
#include "collection/decks/DeckSceneController.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Text.h"
#include "services/Services.h"
#include "ui/effects/SpeechBubble.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/BasicPopupController.h"

namespace {
Registered<DeckBuildingTutorialController> registered;

struct Step {
  const char* key;
  const char* texts[2];
  const char* target;  // what it speaks of
};
constexpr std::array steps{
    Step{"deck_tutorial_1",
         {"These are your decks. Tap one to see its cards and to play with it.", ""},
         "scroller"},
    Step{"deck_tutorial_2", {"The gear has everything else you can do with a deck.", ""}, "optionsButton"},
    Step{"deck_tutorial_3", {"Tap here to build a deck of your own.", ""}, "NewDeckCell"},
    Step{"deck_tutorial_5",
         {"Tap a card to put it into your deck, tap it again to take it out.",
          "Hold a card to read it. Drag it to give it a place of its own."},
         "scroller"},
};
enum : size_t { Decks, Options, NewDeck, AddCards };
constexpr const char* handKey = "deck_tutorial_4";

// Puts a bubble above or below something, where there is more room, with its tail at it.
void PlaceBeside(Object& popup, const Object& target) {
  constexpr float gap = 44, margin = 40, widest = 380;
  const Rect around = target.rect.WorldRect();
  const Vec2 middle = popup.rect.WorldRect().Center();
  const bool below = around.Center().y > middle.y;
  const float edge = below ? around.y - gap : around.y + around.height + gap;
  Object& panel = *popup.Find("panel");
  panel.rect.SetPivot({0.5f, below ? 1.0f : 0.0f});
  const Object* deck = target.Find("DeckCell");  // their list may be wider than they are
  const float aim = deck ? deck->rect.WorldRect().Center().x : around.Center().x;
  const float room = (popup.rect.Width() - panel.rect.Width()) / 2 - margin;
  const float x = std::clamp(aim, middle.x - room, middle.x + room);
  panel.rect.SetPosition({x, edge, 0});
  popup.Find("tail")->rect.SetPosition({std::clamp(aim, x - widest, x + widest), edge, 0});
}
}  // namespace

void DeckBuildingTutorialController::Start() {
  world().Get<Screen>().pressed.Add(this, [this](const Pointer& finger) { touched = finger.position; });
  ShowNextOfScene();
}

bool DeckBuildingTutorialController::CheckDeckBuildingLocked() const {
  const Customer* player = Customer::Instance();
  return player && player->IsBeginner() &&
         (!player->deck || player->deck->DeckIsComplete());  // one that can't be played wants mending
}

void DeckBuildingTutorialController::ShowUnlockPopup() const {
  BasicPopupController::Tell(Localised::Of("Deck building is locked"),
                             Localised::Of("Play one league game or two casual games to unlock it."));
}

bool DeckBuildingTutorialController::CanShowTutorials() const {
  const Customer* player = Customer::Instance();
  return player && player->prefs.onboardingComplete &&
         Services::Current().preferences.Has(player->custId + "_show_deck_building_tutorials");
}

void DeckBuildingTutorialController::ShowNextOfScene() {
  if (!CanShowTutorials()) return;
  for (const size_t step : {Decks, Options, NewDeck}) {
    if (step != Decks && CheckDeckBuildingLocked()) return;
    if (!PrefsHelper::DeckBuildingTutorialShown(steps[step].key))
      return DisplayTutorialAfterDelay(step, object().GetInParent<DeckSceneController>()->object());
  }
}

void DeckBuildingTutorialController::BuilderOpened(DeckBuildingCollectionView& builder, bool isNewDeck) {
  next.Cancel();  // what it would speak of is covered
  if (!CanShowTutorials()) return;
  if (isNewDeck) PrefsHelper::SetDeckBuildingTutorialShown(steps[NewDeck].key);  // the player found it alone
  if (isNewDeck && !PrefsHelper::DeckBuildingTutorialShown(handKey)) return DisplayNewDeckHand(builder);
  DisplayTutorialAfterDelay(AddCards, builder.object());
}

// The hand taps on the first card. What else there is to do is said once the player has done something.
void DeckBuildingTutorialController::DisplayNewDeckHand(DeckBuildingCollectionView& builder) {
  constexpr double untilCardsAreThere = 0.8;
  PrefsHelper::SetDeckBuildingTutorialShown(handKey);
  Object& hand = *builder.object().Find("tapSlotHandTutorial");
  next = After(untilCardsAreThere, [&hand, list = Ref(builder)] {
    const auto* card = list ? list->object().GetInChildren<CardManagerRowCellView>() : nullptr;
    if (!card) return;
    hand.rect.SetPosition(card->object().rect.WorldRect().Center());
    hand.SetActive(true);
  });
  builder.touched.Add(this, [this, &builder, &hand] {
    hand.SetActive(false);
    DisplayTutorialAfterDelay(AddCards, builder.object());
  });
}

void DeckBuildingTutorialController::DisplayTutorialAfterDelay(size_t step, Object& screen) {
  if (PrefsHelper::DeckBuildingTutorialShown(steps[step].key)) return;
  constexpr double pause = 0.6;
  next = After(pause, [this, step, shown = Ref(screen)] {
    if (shown) DisplayTutorial(step, *shown);
  });
}

void DeckBuildingTutorialController::DisplayTutorial(size_t step, Object& screen) {
  const Object* target = screen.Find(steps[step].target);
  if (!target || !target->ActiveInHierarchy()) return;  // another time
  PrefsHelper::SetDeckBuildingTutorialShown(steps[step].key);
  auto& popup = CanvasOverlay::Instance()->Open<Popup>("DeckBuilding/DeckTutorial");
  PlaceBeside(popup.object(), *target);
  std::string text;
  for (const char* part : steps[step].texts)
    if (*part) text += (text.empty() ? "" : "\n") + Localised::Of(part);
  popup.object().Find("tutorialLabel")->Get<Text>()->SetText(text);
  popup.object().GetInChildren<SpeechBubbleColorSweep>()->StartColorSweep();
  constexpr double timeToNotice = 0.8;
  popup.After(timeToNotice, [&popup] { popup.object().GetInChildren<Button>()->SetInteractable(true); });
  touched.reset();
  popup.closed.Add(this, [this, step, bubble = Ref(popup.object()), target = Ref(*target)] {
    if (target && !TouchOnceMore(step, *bubble, *target) && step == Options) ShowNextOfScene();
  });
}

// Whoever touches what a bubble speaks of means that, too. "Here" is also the bubble itself.
bool DeckBuildingTutorialController::TouchOnceMore(size_t step, const Object& bubble, const Object& target) {
  if (!touched) return false;  // closed by the back key
  const Rect place = target.rect.WorldRect();
  const bool isHere = step == NewDeck && bubble.Find("panel")->rect.WorldRect().Contains(*touched);
  if (!isHere && !place.Contains(*touched)) return false;
  After(0, [this, finger = isHere ? place.Center() : *touched] {
    Screen& screen = world().Get<Screen>();
    for (const auto type : {InputEvent::Type::PointerDown, InputEvent::Type::PointerUp})
      screen.Handle({.type = type, .position = screen.ToPixels(finger)});
  });
  return true;
}
