#pragma once
#include "app/Localised.h"
#include "engine/ui/Image.h"
#include "engine/ui/TouchBlocker.h"

class TeachingGame;

// Points at one thing and says one sentence. All else is dark and can't be touched.
//
//   <Template src="Tutorial/TeachingStep" shows="next" says="Put the fish on the table"/>
//
// "next" is whatever the player is to touch: cards one after another, or in the player's own order, then the
// button that ends the turn. Any other name is a part of the battle, which is only shown. With `seconds` that
// ends by itself, or with a touch: then comes the step beside it in the same "step", or what the layout names
// for its click.
class TeachingStep : public TouchBlocker {
 public:
  bool Hit(Vec2 place) const override;
  void OnPointerClick(Pointer&) override;

  void Bind(Binder& bind) override;
  void Awake() override;
  void OnEnable() override;
  void Update() override;

 private:
  std::string shows = "next", says;
  double seconds = 0;
  bool gentle = false;  // only the hand: nothing is dark, all can be touched
  bool isDark = true;   // round what it shows; else the table stays in sight
  Ref<TeachingGame> game;
  Ref<Object> spotlight, dark, goal, pointer, mainPanel;
  Ref<Localised> mainText;
  Ref<Image> guide;
  Ref<Object> target, slot;
  Rect lit;  // what is light now, and where it comes from when the target changes
  Rect litBefore;
  bool saidOfCards = false;  // its sentence: the button that ends the turn needs none then
  double shownSince = 0, targetSince = 0;

  bool IsToBeTouched() const { return shows == "next"; }
  void PointAt(Object* newTarget);
  void PlaceText() const;
  void MovePointer() const;
  void GoOn();
};
