#pragma once

// How far something is scrolled along one direction, and how it moves by itself after it was let go. Counts
// in doubles, so that a list of many thousand rows moves as smoothly at its end as at its start.
class ScrollAxis {
 public:
  bool elastic = true;  // gives way beyond the ends and springs back; otherwise stops there
  bool inertia = true;  // goes on after a swipe
  bool endless = false;
  double end = 0;   // the largest position; the smallest is 0
  double view = 1;  // what can be seen of it

  double Position() const { return position; }
  double Velocity() const { return velocity; }
  double Clamped(double place) const;
  bool Moving() const { return dragged || velocity != 0 || (!endless && Clamped(position) != position); }

  void Set(double place);  // at once, and still

  void BeginDrag();
  void DragBy(double way);
  void EndDrag();
  void Stop() { velocity = 0; }
  void Step(double seconds);

 private:
  // Beyond an end, the content follows the finger less and less.
  double Resisted(double place) const;
  double Unresisted(double place) const;

  double position = 0, velocity = 0;
  double pulled = 0;  // where the finger would have it
  double last = 0;    // position at the step before, to know how fast the finger moves
  bool dragged = false;
};
