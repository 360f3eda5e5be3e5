#pragma once
#include "cards/views/CardOverlay.h"
#include "cards/views/FlippableObject.h"
#include "cards/views/YOLBackFace.h"
#include "cards/views/YOLFrontFace.h"

class RarityEffectController;

// A card, at whatever size its rectangle has. There are two layouts of it: "Cards/CardView" to read, with the
// ability and a back, and "Cards/SmallCardView" for lists, hands and tables, where only the picture, the name
// and the numbers count.
//
//   <Template src="Cards/SmallCardView" id="card" size="240 370"/>
//
//   card->LoadCardModel(DatabaseManager::GetCardModelWithCode("CLOWNFISH"));   // as the player has it
//   card->forceOwned = true;                                                   // in full colour all the same
//   card->flippableObject->Flip();
class CardManagerView : public Component {
 public:
  static constexpr Vec2 design{650, 1000};  // what the parts of a card are measured in

  CardModel cardModel;  // null when it shows none
  Shared<RWCollection> collection;
  Ref<YOLFrontFace> frontFace;
  Ref<YOLBackFace> backFace;
  Ref<Object> frontFaceObject, backFaceObject;
  Ref<FlippableObject> flippableObject;
  Ref<CardOverlay> overlay;
  bool fullSize = false;
  bool forceOwned = false;
  bool showsNeed = false;   // the tag tells even then that the player lacks the card
  bool isReleased = false;  // shown without its protection, which the player has lifted for now

  Ref<Object> needTag, protectedImage;  // follow what the player has of it

  // A card that is shown already stays as it is.
  virtual void LoadCardModel(CardModel card);
  virtual void ComposeCardModel();
  void ClearCardModel();
  void CardRecycled();
  void LoadCollection(int collectionId);
  void UpdateNeedTag();
  void UpdateProtectedOverlay();
  void UpdateRaceOverlay();
  RarityEffectController& RarityEffect();  // behind the card; made when it is first asked for
  void ShowCardRarityEffect(CardRarityTier tier);
  void ShowLimitedEffect(const std::string& albumKey);
  // Scales something that is as large as the design to fit a card of that size.
  static void Fit(Object& content, Vec2 size);

  void Bind(Binder& bind) override;
  void Awake() override;
  void OnRectChanged() override;

 private:
  std::string cardModelCode;  // set in a layout: the card to begin with
  Ref<Object> card;           // all that is drawn, in the design's size
  Ref<RarityEffectController> rarityEffectController;

  bool ShownAsOwned() const;
};
