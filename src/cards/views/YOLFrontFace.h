#pragma once
#include "cards/views/CardFace.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Text.h"

class CardFoil;

// The side with the picture, the name and the rarity.
class YOLFrontFace : public CardFace {
 public:
  Ref<Image> mainImage, frameImage, collectionLogoImage, rarityImage, tagUnderlay;
  Ref<Text> nameText;
  Ref<Text> rarityText;  // on cards to read

  // A card without an ability shows more of its picture.
  void GiveRoomForAbility(bool hasAbility);

  void SetCardData(CardModel card, Shared<RWCollection> itsCollection) override;
  void ComposeCard() override;
  void CardRecycled() override;
  void OnEnable() override { ComposeOnce(); }
  void Bind(Binder& bind) override;

 private:
  std::string mainImageFilekey, logoFilekey;
  Ref<CardFoil> foil;
  Ref<Graphic> veil, namePlate;  // in the album's colours
  Ref<Panel> rarityRim;

  void ComposeOnce();
  void ShowAlbum();
  void ShowFrame();
  void ShowTag();
  void ShowRarity();
};
