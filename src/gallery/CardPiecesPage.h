#pragma once
#include "cards/views/CardManagerView.h"

class CardManager3DFlipAndEnableVFXObjects;
class CardScratchInputHandler;
class MultiTextFieldUpdater;
class SceneViewsController;
class TextGradientHookAlbumColours;

// What can be done with cards, but no screen does: ./play --scene CardPieces
class CardPiecesPage : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<CardManagerView> guessed, turned;
  Ref<CardScratchInputHandler> cover;
  Ref<CardManager3DFlipAndEnableVFXObjects> turning;
  Ref<Object> hand, buttons;
  Ref<MultiTextFieldUpdater> cardName;
  Ref<TextGradientHookAlbumColours> album;
  Ref<SceneViewsController> views;

  void ShowAnother();
  void TakeHand();
  void PutHandAway();
};
