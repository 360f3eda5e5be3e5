#pragma once
#include "engine/core/Object.h"
#include "engine/ui/Pointer.h"

class CarryTarget;

// Lets the player take a thing out of a list or a hand, carry it above everything else, and drop it on a
// CarryTarget. It comes up when it is held, or at once when it is dragged where no list around it scrolls.
//
//   <Button components="Carry" click="CardPressed"> ...      // on the object that is pressed
//
// A target that wants the thing itself takes it as its child; then it comes to rest there. Otherwise it is
// back in its place at once, and the target shows something of its own. Dropped anywhere else it flies home.
// When its object is hidden on the way, as by a list that is scrolled, it is home at once and nothing is
// dropped.
class Carry : public Component, public PressHandler, public DragHandler {
 public:
  float holdTime = 0.25f;         // seconds; 0 for things that are held for another reason
  float carriedScale = 1.1f;      // of its size
  std::function<bool()> allowed;  // unset: always

  Event<> lifted;
  Event<> released;  // the finger has left it, or was left without it
  Event<> settled;   // at rest again, wherever that is

  bool Carried() const { return finger >= 0; }
  Vec2 Finger() const { return place; }
  bool IsOver(const Object& thing) const;
  void PutBack();  // takes it from the finger, as at the end of a turn

  void Bind(Binder& bind) override;
  void Awake() override;
  void Update() override;
  void OnDisable() override;
  void OnPointerDown(Pointer& pointer) override;
  void OnPointerUp(Pointer& pointer) override;
  bool OnBeginDrag(Pointer& pointer) override;
  void OnDrag(Pointer& pointer) override;
  void OnEndDrag(Pointer& pointer) override;

 protected:
  virtual bool FreeToGo(Vec2 way) const;  // no list around it scrolls that way

 private:
  void Lift(const Pointer& pointer);
  void LetGo();
  void LookAt(CarryTarget* next);
  CarryTarget* TargetUnder(const Pointer& pointer) const;
  void Settle();
  void Rest();

  Timer hold;
  int finger = -1;
  bool aloft = false;  // carried, or on its way home
  Vec2 place, grip;    // of the finger; from there to the thing's middle
  Vec3 restPlace, restScale, shownPlace;
  Ref<Object> home;
  Ref<CarryTarget> target;
};
