#pragma once
#include <map>

#include "engine/ui/Pointer.h"

class Screen;

// Tells the objects of the screen what each finger does.
class PointerDispatch {
 public:
  static constexpr float dragThreshold = 20;  // units; a finger is never quite still

  explicit PointerDispatch(Screen& screen) : screen(screen) {}

  void Down(int id, Vec2 place);
  void Move(int id, Vec2 place);
  void Up(int id, Vec2 place);
  void Cancel(int id);
  bool Touched() const;  // a finger is down
  // Something in it is pressed, held or carried. Scrolling it is none of these.
  bool Holds(const Object& area) const;
  // What is there has just come, and hears no tap yet: a finger means what was there before.
  bool TooEarly(Vec2 place) const;
  void Wheel(int id, Vec2 place, Vec2 notches);

 private:
  // A pointer, and who has heard what of it and must hear its end.
  struct Gesture {
    Pointer pointer;
    Ref<Object> pressHearer, clickHearer, hoverHearer;
    std::vector<Ref<Object>> watchers;  // of its drag
    Vec2 spot;                          // that it pressed, in the space of the object there
    bool down = false;
    bool dragDecided = false;
  };

  Gesture& Place(int id, Vec2 place);
  void Hover(Gesture& gesture, Object* now);
  void BeginDrag(Gesture& gesture);
  void OfferDrag(Gesture& gesture);
  static void TellWatchers(Gesture& gesture, void (DragWatcher::*what)(Pointer&));
  Object* Over(const Gesture& gesture);
  void Release(Gesture& gesture);  // who heard the press
  static bool IsStillThere(const Gesture& gesture, Object& under);
  void End(Gesture& gesture, Object* over);

  bool IsMeant(const Object& object, Vec2 place) const;
  template <class Handler>
  Object* Pressable(Object* from, Vec2 place) const;
  double TappingSince(Vec2 place) const;
  bool WasUncovered(const Object& object, Vec2 place) const;

  // Quick taps on one spot.
  struct Taps {
    Vec2 place;
    double first = -1e9, last = -1e9;
  } taps;
  // The last one that something heard.
  struct Heard {
    Ref<Object> by;
    bool isButton = false;
    Vec2 place;
    double time = -1e9;
  } heard;
  Screen& screen;
  std::map<int, Gesture> gestures;  // a map, so that they stay in place while a handler makes another
};
