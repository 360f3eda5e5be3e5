#pragma once
#include "engine/core/Object.h"

class CanvasGroup;
class CardManagerView;
class Text;

// The three best cards of the deck that plays next, fanned out in the middle of the home screen.
class DeckStage : public Component {
 public:
  void Bind(Binder& bind) override;
  void Awake() override;
  void Update() override;

 private:
  Ref<CardManagerView> leftCard, middleCard, rightCard;
  Ref<Object> left, middle, right;
  Ref<CanvasGroup> deck;  // all of it
  Ref<Text> deckLabel;
  std::vector<int> shown;  // the cards of the deck
  std::string shownName;

  bool HasPictures() const;
  Routine ComeIn();
  void Breathe();
};
