#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/World.h"
#include "engine/draw/FrameBuffer.h"
#include "engine/draw/InputEvent.h"

// Plays the game without hands: a text of one command a line, carried out frame by frame.
//
//   tap NAME                    a touch on the shown object of that name, path ("Popup/closeButton") or text
//   tap X Y                     a touch on a place; both wait until what is there has been seen
//   try NAME                    a touch only when it is shown, for what chance decides
//   hold NAME SECONDS           a long press
//   drag NAME DX DY             or from place to place: drag X1 Y1 X2 Y2
//   press NAME                  a finger goes down at once and stays; also press X Y
//   move NAME [DX DY]           takes it to an object, or so far beside it; also move X Y
//   release                     in between there may be waits and pictures
//   type TEXT                   as from the keyboard
//   key NAME                    "Escape" is the back key; as with a tap, the player sees first what there is
//   wait SECONDS
//   waitfor NAME [SECONDS]      until it is shown; 20 seconds at most unless said; waitgone: until it is not
//   waittext TEXT [SECONDS]     until a shown text holds these words
//   again LINES NAME            the lines before this one once more, unless NAME is shown; 200 times at most
//   expect NAME                 fails when it is not shown; also expectgone NAME, expecttext TEXT
//   shot FILE                   a picture into the --shots folder
//   film FILE SECONDS           a sheet of pictures 1/30 s apart, ten in a row, of what the next lines do
//   audit                       fails when a text doesn't fit its box, a finger finds less than 88 units, or
//                               something without a use of its own covers a button
//   size W H                    another screen
//   call NAME                   something that the game offers to scripts
//
// Words with spaces stand in double quotes; '#' begins a remark. Places are in the canvas's units, y up.
class Script {
 public:
  struct Hands {
    std::function<void(const InputEvent&)> input;
    std::function<Vec2(Vec2)> toPixels;                  // from the canvas's units
    std::function<const FrameBuffer&(bool still)> draw;  // still: as in DrawContext
    std::function<void(const std::string& name, const std::string& png)> save;
    std::function<void(Vec2 pixels)> resize;
  };

  // Throws with the line's number when the text has an unknown command or too few words. The file "-" is
  // played by hand: each line comes from standard input, is answered by "done" or by what went wrong, and the
  // game goes on.
  Script(World& world, Hands hands, const std::string& file, const std::string& text);

  bool Done() const { return done; }
  const std::string& Error() const { return error; }  // empty while all could be done
  void Start();

  // Makes `call NAME` do something, such as cutting the network.
  static void Offer(const std::string& name, std::function<void()> action);

 private:
  struct Line;
  using Command = Routine (Script::*)(const Line&);
  struct Line {
    int number;
    Command command;
    std::vector<std::string> words;
    std::string Text(size_t index) const { return index < words.size() ? words[index] : ""; }
    double Number(size_t index, double otherwise = 0) const;
    Vec2 Place(size_t index) const;  // of two numbers
  };
  struct Known;
  static const std::vector<Known>& Commands();

  void Add(int number, const std::string& line);
  bool ReadNext();  // false at the end
  Routine Play();
  Routine Tap(const Line& line);
  Routine Try(const Line& line);
  Routine Hold(const Line& line);
  Routine Drag(const Line& line);
  Routine Press(const Line& line);
  Routine Move(const Line& line);
  Routine Release(const Line& line);
  Routine Type(const Line& line);
  Routine Key(const Line& line);
  Routine Pause(const Line& line);
  Routine WaitFor(const Line& line);
  Routine WaitGone(const Line& line);
  Routine WaitText(const Line& line);
  Routine Again(const Line& line);
  Routine Expect(const Line& line);
  Routine ExpectGone(const Line& line);
  Routine ExpectText(const Line& line);
  Routine Shot(const Line& line);
  Routine Film(const Line& line);
  Routine Audit(const Line& line);
  Routine Size(const Line& line);
  Routine Call(const Line& line);

  Object* Shown(const std::string& name) const;
  Object* ShownText(const std::string& words) const;
  Object& Target(const Line& line) const;
  Routine Ready(const Line& line, bool isPlace);  // waits, as a player would, until it is seen, and uncovered
  const Object* Covering(const Object& target) const;  // null: it can be touched
  Vec2 PlaceToPress(const Line& line) const;           // fails when something covers it
  Routine TakeFilm(std::string name, double seconds);
  Routine WaitUntil(std::function<bool()> condition, double seconds, std::string what);
  Routine Stroke(Vec2 from, Vec2 to, double seconds);
  Routine MoveTo(Vec2 place, double seconds);
  void Touch(InputEvent::Type type, Vec2 place);
  void PutFinger(Vec2 place);
  void LiftFinger();

  World& world;
  Hands hands;
  std::string file, error;
  const bool byHand = file == "-";
  std::vector<Line> lines;
  size_t next = 0;             // of them
  int repeats = 0, films = 0;  // films: being taken
  bool done = false;
  std::optional<Vec2> finger;  // where it is down
};
