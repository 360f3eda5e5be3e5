/*
 * Reads a text of commands and plays it in a running world, spread over its frames. The
 * constructor turns each line into words and a member function from Commands; Start hands Play to
 * the world's routines, and Play awaits one command after another, with `next` as its place.
 * Commands find objects by name or text and send input through `hands`. They fail by throwing:
 * Play keeps the message in `error` and stops, or prints it and goes on when played by hand.
 * `done` is set last, after running films are saved.
 */
#include "engine/platform/Script.h"

#include <iostream>
#include <map>
#include <sstream>
#include <stdexcept>

#include "engine/draw/Pictures.h"
#include "engine/platform/FilmSheet.h"
#include "engine/ui/Layout.h"
#include "engine/ui/SceneChange.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScreenAudit.h"
#include "engine/ui/Text.h"

struct Script::Known {
  std::string name;
  size_t words;  // at least, after the name
  Command command;
};

namespace {
std::map<std::string, std::function<void()>>& Offers() {
  // Made at first use, so Offer may be called even while other statics are being set up.
  static std::map<std::string, std::function<void()>> offers;
  return offers;
}

// `tap "Play now" # go` gives two words, tap and Play now. A quote or '#' counts only where a word
// begins, so a#b stays one word. A quote that isn't closed takes the rest of the line.
std::vector<std::string> SplitWords(const std::string& line) {
  std::vector<std::string> words;
  std::istringstream stream(line);
  std::string word;
  while (stream >> std::ws && stream.peek() != EOF && stream.peek() != '#') {
    if (stream.peek() == '"') {
      stream.get();
      std::getline(stream, word, '"');
    } else {
      stream >> word;
    }
    words.push_back(word);
  }
  return words;
}
}  // namespace

const std::vector<Script::Known>& Script::Commands() {
  // The counts are those of the shortest form. Tap, Drag, Press and Move count the words again to
  // tell their forms apart.
  static const std::vector<Known> commands{
      {"tap", 1, &Script::Tap},
      {"try", 1, &Script::Try},
      {"hold", 2, &Script::Hold},
      {"drag", 3, &Script::Drag},
      {"press", 1, &Script::Press},
      {"move", 1, &Script::Move},
      {"release", 0, &Script::Release},
      {"type", 1, &Script::Type},
      {"key", 1, &Script::Key},
      {"wait", 1, &Script::Pause},
      {"waitfor", 1, &Script::WaitFor},
      {"waitgone", 1, &Script::WaitGone},
      {"waittext", 1, &Script::WaitText},
      {"again", 2, &Script::Again},
      {"expect", 1, &Script::Expect},
      {"expectgone", 1, &Script::ExpectGone},
      {"expecttext", 1, &Script::ExpectText},
      {"shot", 1, &Script::Shot},
      {"film", 2, &Script::Film},
      {"audit", 0, &Script::Audit},
      {"size", 2, &Script::Size},
      {"call", 1, &Script::Call},
  };
  return commands;
}

double Script::Line::Number(size_t index, double otherwise) const {
  if (index >= words.size()) return otherwise;
  size_t used = 0;
  const double value = std::stod(words[index], &used);
  // stod stops at the first strange character, so "5s" would pass as 5 without this.
  if (used != words[index].size()) throw std::runtime_error("'" + words[index] + "' is not a number");
  return value;
}

Vec2 Script::Line::Place(size_t index) const {
  return {static_cast<float>(Number(index)), static_cast<float>(Number(index + 1))};
}

Script::Script(World& world, Hands hands, const std::string& file, const std::string& text)
    : world(world), hands(std::move(hands)), file(file) {
  std::istringstream stream(text);
  std::string line;
  // Empty lines and remarks are counted too, so that messages name the line in the file.
  for (int number = 1; std::getline(stream, line); ++number) Add(number, line);
}

void Script::Add(int number, const std::string& line) {
  auto words = SplitWords(line);
  if (words.empty()) return;
  const auto known = std::find_if(Commands().begin(), Commands().end(),
                                  [&](const Known& command) { return command.name == words[0]; });
  // `words` includes the name itself, hence <=: "drag box 5" has 3 words, and drag needs more than
  // 3.
  if (known == Commands().end() || words.size() <= known->words) {
    throw std::runtime_error(fmt::format("{}:{}: '{}' can't be understood", file, number, line));
  }
  lines.push_back({number, known->command, std::move(words)});
}

// The game stands still while somebody thinks about the next line.
bool Script::ReadNext() {
  std::string line;
  // An empty line or one that can't be understood adds nothing, so by hand the next one is asked
  // for.
  while (next == lines.size()) {
    if (!byHand || !std::getline(std::cin, line)) return false;
    try {
      Add(static_cast<int>(lines.size()) + 1, line);
    } catch (const std::exception& exception) {
      std::cout << exception.what() << std::endl;
    }
  }
  return true;
}

void Script::Offer(const std::string& name, std::function<void()> action) {
  // A second offer of the same name replaces the first.
  Offers()[name] = std::move(action);
}

void Script::Start() { world.routines.Start(Play()); }

Routine Script::Play() {
  while (ReadNext()) {
    // Like a player it waits for what can't be seen yet.
    auto& change = world.Get<SceneChange>();
    if (change.Covers()) co_await Until([&change] { return !change.Covers(); });
    // Commands get a reference to this copy, which lives until they are finished. `next` moves on
    // before the command runs, and Again counts back from there.
    const Line line = lines[next++];
    try {
      co_await (this->*line.command)(line);
      if (byHand) std::cout << "done" << std::endl;
    } catch (const std::exception& exception) {
      if (byHand) {
        std::cout << exception.what() << std::endl;
        continue;
      }
      error = fmt::format("{}:{}: {}", file, line.number, exception.what());
      break;
    }
  }
  // Films run as routines of their own and still use this script, so it isn't done before them.
  if (films > 0) co_await Until([this] { return films == 0; });
  done = true;
}

Routine Script::Again(const Line& line) {
  constexpr int most = 200;
  if (Shown(line.words[2])) co_return;
  // Counts for the whole script, all `again` lines together.
  if (++repeats > most) throw std::runtime_error(line.words[2] + " never comes");
  // One more than asked for, as `next` is already behind this line. If it is the fourth, `next` is
  // 4, and `again 2 Popup` takes it to 1: the second and third line are played, then this one
  // again. Empty lines and remarks aren't stored and don't count.
  const auto back = static_cast<size_t>(line.Number(1)) + 1;
  if (back > next) throw std::runtime_error("there are no so many lines before this one");
  next -= back;
}

// --- Finding ---

Object* Script::Shown(const std::string& name) const {
  // "Popup/closeButton" looks for a shown Popup and asks it for the child closeButton. A name
  // without a slash is compared whole.
  const size_t slash = name.find('/');
  Object* found = nullptr;
  // The last one is drawn on top.
  world.Root().Visit([&](Object& object) {
    if (!object.ActiveInHierarchy() || object.Destroyed() || object.name != name.substr(0, slash)) return;
    Object* match = slash == std::string::npos ? &object : object.Child(name.substr(slash + 1));
    // A hidden child leaves an earlier match standing.
    if (match && match->ActiveInHierarchy()) found = match;
  });
  return found;
}

// A text that says just these words wins over one that merely holds them: "Play" finds "Play" even
// when "Play again" comes first. Among those that hold them the first is taken.
Object* Script::ShownText(const std::string& words) const {
  Object* holding = nullptr;
  for (Text* text : world.FindAll<Text>()) {
    const std::string shown = text->PlainText();
    if (shown == words) return &text->object();
    if (!holding && shown.find(words) != std::string::npos) holding = &text->object();
  }
  return holding;
}

// Names go before texts. The callers use the object before they wait again and look it up anew
// afterwards, as it may be gone by then.
Object& Script::Target(const Line& line) const {
  Layout::RebuildNow(world.Root());  // it may have been made in this very frame
  if (Object* object = Shown(line.words[1])) return *object;
  if (Object* object = ShownText(line.words[1])) return *object;
  throw std::runtime_error("nothing named '" + line.words[1] + "' is shown");
}

// --- Touching ---

void Script::Touch(InputEvent::Type type, Vec2 place) {
  hands.input({.type = type, .position = hands.toPixels(place)});
}

// The pointer moves there first, as a press follows a movement. `finger` keeps the place for
// MoveTo and LiftFinger.
void Script::PutFinger(Vec2 place) {
  Touch(InputEvent::Type::PointerMove, place);
  Touch(InputEvent::Type::PointerDown, place);
  finger = place;
}

void Script::LiftFinger() {
  if (!finger) throw std::runtime_error("no finger is down");
  Touch(InputEvent::Type::PointerUp, *finger);
  finger.reset();
}

Routine Script::MoveTo(Vec2 place, double seconds) {
  if (!finger) throw std::runtime_error("no finger is down");
  const Vec2 from = *finger;
  // Without a distance there is one step that waits the whole time, which is how Stroke makes a
  // tap or a long press.
  const int steps = from == place ? 1 : 12;
  for (int step = 1; step <= steps; ++step) {
    co_await Seconds(seconds / steps);
    // Reckoned from the start, so that errors don't add up: step 3 of 12 is a quarter of the way.
    // `finger` follows, so a release happens where the movement got to.
    finger = from + (place - from) * (static_cast<float>(step) / steps);
    Touch(InputEvent::Type::PointerMove, *finger);
  }
}

Routine Script::Stroke(Vec2 from, Vec2 to, double seconds) {
  PutFinger(from);
  co_await MoveTo(to, seconds);
  LiftFinger();
  // Gives the game a frame to answer before the next line is played.
  co_await NextFrame();
}

const Object* Script::Covering(const Object& target) const {
  const Object* top = world.Get<Screen>().ObjectAt(target.rect.WorldRect().Center());
  if (!top) return &world.Root();  // it is beyond the edge, or doesn't take touches
  // A label on a button doesn't cover it, nor does the button cover its label, so either may be
  // named.
  return top->IsInside(target) || target.IsInside(*top) ? nullptr : top;
}

// Fails with a reason where Ready has merely stopped waiting, so Tap and Hold call it afterwards.
Vec2 Script::PlaceToPress(const Line& line) const {
  const Object& target = Target(line);
  if (const Object* top = Covering(target))
    throw std::runtime_error("'" + target.name + "' lies behind '" + top->name + "'");
  return target.rect.WorldRect().Center();
}

Routine Script::Ready(const Line& line, bool isPlace) {
  const Screen& screen = world.Get<Screen>();
  // Asked anew each time, since the object may move or be uncovered. For a name that isn't shown
  // Target throws at once; `waitfor` is the command that waits for one.
  const auto early = [&] {
    if (isPlace) return screen.TooEarlyToTap(line.Place(1));
    const Object& target = Target(line);
    return Covering(target) || screen.TooEarlyToTap(target.rect.WorldRect().Center());
  };
  constexpr int most = 160;  // twentieths of a second
  // Ends after 160 * 0.05 = 8 seconds without an error, even if it is still too early.
  for (int waited = 0; waited < most && early(); ++waited) co_await Seconds(0.05);
}

Routine Script::Tap(const Line& line) {
  // More than one word after the name means X and Y, so a name with spaces needs its quotes.
  const bool isPlace = line.words.size() > 2;
  co_await Ready(line, isPlace);
  const Vec2 place = isPlace ? line.Place(1) : PlaceToPress(line);
  co_await Stroke(place, place, 0.05);
}

Routine Script::Try(const Line& line) {
  // Doesn't wait for it to come. Once it is found, this is a full tap that can fail like one.
  if (Shown(line.words[1]) || ShownText(line.words[1])) co_await Tap(line);
}

Routine Script::Hold(const Line& line) {
  co_await Ready(line, false);
  const Vec2 place = PlaceToPress(line);
  co_await Stroke(place, place, line.Number(2));
}

Routine Script::Drag(const Line& line) {
  // Five words are two places, four are a name and a distance. Neither form waits with Ready or
  // looks for what covers the start.
  if (line.words.size() > 4) {
    co_await Stroke(line.Place(1), line.Place(3), 0.25);
  } else {
    const Vec2 from = Target(line).rect.WorldRect().Center();
    co_await Stroke(from, from + line.Place(2), 0.25);
  }
}

Routine Script::Press(const Line& line) {
  // Leaves out Ready, because the finger is to go down at once, but a covered object still fails.
  // The finger stays down for Move and Release.
  PutFinger(line.words.size() > 2 ? line.Place(1) : PlaceToPress(line));
  co_await NextFrame();
}

Routine Script::Move(const Line& line) {
  const size_t words = line.words.size();
  // Three words are X and Y, two a name, four a name and a distance. "move box 5" is therefore
  // read as a place and fails at "box".
  const Vec2 target = words == 3 ? line.Place(1) : Target(line).rect.WorldRect().Center();
  co_await MoveTo(words > 3 ? target + line.Place(2) : target, 0.25);
}

Routine Script::Release(const Line&) {
  LiftFinger();
  co_await NextFrame();
}

Routine Script::Type(const Line& line) {
  hands.input({.type = InputEvent::Type::TextTyped, .text = line.words[1]});
  co_await NextFrame();
}

Routine Script::Key(const Line& line) {
  co_await Seconds(0.3);  // a player sees first what it will mean
  // Down and up come within the same frame.
  hands.input({.type = InputEvent::Type::KeyDown, .key = line.words[1]});
  hands.input({.type = InputEvent::Type::KeyUp, .key = line.words[1]});
  co_await NextFrame();
}

// --- Waiting and checking ---

Routine Script::Pause(const Line& line) { co_await Seconds(line.Number(1)); }

Routine Script::WaitUntil(std::function<bool()> condition, double seconds, std::string what) {
  // Until also comes back when the time is up, so the condition is asked once more to tell the two
  // apart. The parameters are copies, because the routine goes on over many frames.
  co_await Until(condition, seconds);
  if (!condition()) throw std::runtime_error(what);
}

Routine Script::WaitFor(const Line& line) {
  const std::string name = line.words[1];
  co_await WaitUntil([this, name] { return Shown(name); }, line.Number(2, 20), "'" + name + "' did not come");
}

Routine Script::WaitGone(const Line& line) {
  const std::string name = line.words[1];
  co_await WaitUntil([this, name] { return !Shown(name); }, line.Number(2, 20), "'" + name + "' did not go");
}

Routine Script::WaitText(const Line& line) {
  const std::string words = line.words[1];
  co_await WaitUntil([this, words] { return ShownText(words); }, line.Number(2, 20),
                     "the text '" + words + "' did not come");
}

Routine Script::Expect(const Line& line) {
  if (!Shown(line.words[1])) throw std::runtime_error("'" + line.words[1] + "' is not shown");
  // Looks once, at this moment. Nothing here waits, and co_return is what makes it a routine.
  co_return;
}

Routine Script::ExpectGone(const Line& line) {
  if (Shown(line.words[1])) throw std::runtime_error("'" + line.words[1] + "' is still shown");
  co_return;
}

Routine Script::ExpectText(const Line& line) {
  if (!ShownText(line.words[1])) throw std::runtime_error("no text '" + line.words[1] + "' is shown");
  co_return;
}

// --- The rest ---

Routine Script::Shot(const Line& line) {
  co_await EndOfFrame();
  hands.save(line.words[1], EncodePng(hands.draw(true)));
}

Routine Script::Film(const Line& line) {
  ++films;
  // Not awaited, so the next lines are played while the film is taken.
  world.routines.Start(TakeFilm(line.words[1], line.Number(2)));
  co_return;
}

// The name is a copy: the line it came from is gone once Play goes on.
Routine Script::TakeFilm(std::string name, double seconds) {
  constexpr double apart = 1.0 / 30, tolerance = 0.001;
  FilmSheet sheet;
  const double start = world.clock.time;
  // 0.05 seconds give two pictures, at 0 and at 1/30.
  for (int frame = 0; frame * apart < seconds; ++frame) {
    // Waits one frame at least, so no frame is taken twice. The times are reckoned from the start,
    // so delays don't add up, and the tolerance accepts a frame that falls short by a rounding
    // error.
    do co_await EndOfFrame();
    while (world.clock.time < start + frame * apart - tolerance);
    sheet.Add(hands.draw(false));
  }
  hands.save(name, EncodePng(*sheet.Picture()));
  // Comes after saving, since Play may finish as soon as this reaches 0.
  --films;
}

Routine Script::Audit(const Line&) {
  constexpr double comingIn = 0.5;  // a popup is small at first
  std::vector<std::string> faults;
  // Looks again until there are no faults or the time is up; `faults` keeps the last answer, so
  // those that went away meanwhile aren't reported.
  co_await Until([&] { return (faults = ScreenAudit::Faults()).empty(); }, comingIn);
  std::string all;
  for (const std::string& fault : faults) all += "\n  " + fault;
  if (!all.empty()) throw std::runtime_error("the screen has faults:" + all);
  co_return;
}

Routine Script::Size(const Line& line) {
  hands.resize({static_cast<float>(line.Number(1)), static_cast<float>(line.Number(2))});
  co_await NextFrame();
}

Routine Script::Call(const Line& line) {
  // Looked up when the line is played, not when it is read, so the game may make the offer in
  // between.
  const auto offer = Offers().find(line.words[1]);
  if (offer == Offers().end()) throw std::runtime_error("the game offers no '" + line.words[1] + "'");
  offer->second();
  co_await NextFrame();
}
