#include "gallery/CardPiecesPage.h"

#include "app/Extensions.h"
#include "app/LocalisationAudio.h"
#include "app/SceneLoader.h"
#include "battle/view/effects/TweenAnimationOnTrigger.h"
#include "cards/ownership/CardSummaryManager.h"
#include "cards/views/CardManager3D.h"
#include "cards/views/CardManagerObjectPool.h"
#include "cards/views/CardPreloader.h"
#include "cards/views/CardScratchInputHandler.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "gallery/Offer.h"
#include "gallery/UpdatingPopup.h"
#include "ui/audio/Sounds.h"
#include "ui/effects/MultiTextFieldUpdater.h"
#include "ui/effects/TextGradientHook.h"
#include "ui/navigation/SceneViewsController.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/SingleSelectPopup.h"
#include "ui/widgets/ScrollDragListener.h"

namespace {

Registered<CardPiecesPage> registered;

// Says which way it is swiped, and how else it is touched.
struct SwipedLabel : ScrollDragListener {
  void SetDragDirection(DragDirection direction) override {
    ScrollDragListener::SetDragDirection(direction);
    Say(direction == DragDirection::Horizontal ? "Swiped sideways" : "Swiped up or down");
  }
  void Bind(Binder& bind) override {
    bind.Action("Held", [this](Object&) { Say("Held"); });
    bind.Action("Tapped", [this](Object&) { Say("Tapped"); });
  }
  void Say(const char* text) { object().GetInChildren<Text>()->SetText(text); }
};
Registered<SwipedLabel> swiped;

std::vector<CardModel> SomeCards(size_t count) {
  return ExtensionMethods::GetRandomItemsFromList(DatabaseManager::GetAllCards(), count);
}

}  // namespace

void CardPiecesPage::Bind(Binder& bind) {
  bind("guessed", guessed)("cover", cover)("turned", turned)("turning", turning)("hand", hand);
  bind("cardName", cardName)("album", album)("views", views)("buttons", buttons);
  bind.Action("PlayAgain", [](Object& sender) {
    for (auto* tween :
         sender.GetInParent<TweenAnimationEditDelay>()->object().GetAllInChildren<TweenPlayer>())
      tween->Play();
  });
}

void CardPiecesPage::Start() {
  if (!DatabaseManager::Instance()) return;  // shown outside a game
  ShowAnother();
  TakeHand();
  Object& names = *buttons;
  Offer(names, "another card", this, [this] { ShowAnother(); });
  Offer(names, "hand away", this, [this] { PutHandAway(); });
  Offer(names, "hand back", this, [this] { TakeHand(); });
  for (const int view : {0, 1, 2})
    Offer(names, fmt::format("view {}", view + 1), this, [this, view] { views->ShowView(view); });
  Offer(names, "keep one", this, [] {
    auto& popup = CanvasOverlay::Instance()->Open<SingleSelectPopup>("Gallery/KeepOnePopup");
    popup.SetTitle("One stays on");
    popup.SetOptions({"Energy", "Power", "Name"});
  });
  Offer(names, "spoken", this, [this] {
    for (const std::string& sound : object().Get<LocalisationAudio>()->LocaliseAudio({"Reward"}))
      Sounds::Play(sound);
  });
  Offer(names, "scene above", this, [this] { SceneLoader::LoadScene(object(), "Showcase"); });
  Offer(names, "fetch cards", this, &UpdatingPopup::Open);
}

// Face down under its cover, and in space.
void CardPiecesPage::ShowAnother() {
  const CardModel card = SomeCards(1).front();
  CardPreloader::PreloadCard(card);
  guessed->forceOwned = turned->forceOwned = true;
  guessed->LoadCardModel(card);
  turned->LoadCardModel(card);
  turned->ShowCardRarityEffect(card->rarityTier());
  turning->rarityEffect = turned->RarityEffect();
  cover->cmid = card->id;
  cover->object().SetActive(false);
  cover->object().SetActive(true);
  cardName->SetText(card->name);
  album->SetGradient(card->albumKey);
}

void CardPiecesPage::TakeHand() {
  for (const CardModel& card : SomeCards(hand->ChildCount())) {
    CardManagerView* view = CardManagerObjectPool::GetCardManager();
    if (!view) break;
    view->object().SetActive(true);
    view->LoadCardModel(card);
  }
}

void CardPiecesPage::PutHandAway() {
  for (CardManagerView* view : hand->GetAllInChildren<CardManagerView>()) {
    if (!view->object().ActiveSelf()) continue;
    CardManagerObjectPool::AddCardManagerToPool(*view);
    view->object().SetActive(false);
  }
}
