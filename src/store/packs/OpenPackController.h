#pragma once
#include <deque>

#include "store/packs/OpenPackData.h"
#include "store/packs/OpenPackZoomController.h"
#include "ui/overlay/NotificationBlock.h"

class CurrencyContainerController;
class CanvasGroup;
class NewCardXpTextModule;
class OpenPackCardController;
class PackAnimController;
class TarvoRawImage;
class Text;

// The screen on which a pack is opened: the player tears it, turns card after card, and sees everything
// together at the end. All of it is the player's already.
class OpenPackController : public Component {
 public:
  void Bind(Binder& bind) override;
  void Awake() override;
  void Start() override;
  void OnDestroy() override;

 private:
  const NotificationBlock undisturbed;
  Ref<PackAnimController> animation;
  Ref<Object> overlayPanel, backstage, stage, nextCardButton, tapHereHint, skipButton, shareButton,
      lateAnswer;
  Ref<Text> cardsLeftLabel;
  Ref<TarvoRawImage> background;
  Ref<CanvasGroup> shade;
  Ref<CurrencyContainerController> currency;
  Ref<NewCardXpTextModule> xpText;
  Ref<OpenPackCardController> grid;

  int turned = 0;  // cards of the starter pack
  int64_t experience = 0;
  int64_t seasonPoints = 0;
  std::deque<Ref<OpenPackZoomController>> waiting;  // in the order of their coming
  Ref<OpenPackZoomController> current;
  bool tutorialIsDue = false;  // a card is explained before the next one comes
  std::vector<CardModel> cardModels;
  std::vector<TexturePtr> pictures;  // of them
  std::vector<OpenPackCardModel> currencies;

  Routine ShowPack();
  Routine PrepareCards();
  void LoadPictures(const std::vector<OpenPackCardModel>& rows);
  void CreateCards(const std::vector<OpenPackCardModel>& rows);
  void ChooseTutorial();
  void AddReveal(const OpenPackCardModel& row, const CardModel& card);
  void LaterPressed();
  void NextCardPressed();
  void LoadNextCard();
  void TurnCard();
  void ExplainCard();
  void Collect(const OpenPackCardModel& row);
  void CollectExperience(int xp);
  void ShowExperience(double seconds);
  void ShowSeasonPoints(double seconds);
  bool closeOnLastSwipe = false;  // without the list of all cards
  void FinishPackOpening();
  Routine ShowGrid();
  void SkipPressed();
  void ShareButtonPressed();
};
