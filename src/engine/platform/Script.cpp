#include "engine/platform/Script.h"

#include <map>
#include <sstream>
#include <stdexcept>

#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Text.h"

struct Script::Known {
  std::string name;
  size_t words;  // at least, after the name
  Command command;
};

namespace {
std::map<std::string, std::function<void()>>& Offers() {
  static std::map<std::string, std::function<void()>> offers;
  return offers;
}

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
  static const std::vector<Known> commands{
      {"tap", 1, &Script::Tap},
      {"hold", 2, &Script::Hold},
      {"drag", 3, &Script::Drag},
      {"type", 1, &Script::Type},
      {"key", 1, &Script::Key},
      {"wait", 1, &Script::Pause},
      {"waitfor", 1, &Script::WaitFor},
      {"waitgone", 1, &Script::WaitGone},
      {"waittext", 1, &Script::WaitText},
      {"expect", 1, &Script::Expect},
      {"expectgone", 1, &Script::ExpectGone},
      {"expecttext", 1, &Script::ExpectText},
      {"shot", 1, &Script::Shot},
      {"size", 2, &Script::Size},
      {"call", 1, &Script::Call},
  };
  return commands;
}

double Script::Line::Number(size_t index, double otherwise) const {
  if (index >= words.size()) return otherwise;
  size_t used = 0;
  const double value = std::stod(words[index], &used);
  if (used != words[index].size()) throw std::runtime_error("'" + words[index] + "' is not a number");
  return value;
}

Script::Script(World& world, Hands hands, const std::string& file, const std::string& text)
    : world(world), hands(std::move(hands)), file(file) {
  std::istringstream stream(text);
  std::string line;
  for (int number = 1; std::getline(stream, line); ++number) {
    auto words = SplitWords(line);
    if (words.empty()) continue;
    const auto known = std::find_if(Commands().begin(), Commands().end(),
                                    [&](const Known& command) { return command.name == words[0]; });
    if (known == Commands().end() || words.size() <= known->words) {
      throw std::runtime_error(fmt::format("{}:{}: '{}' can't be understood", file, number, line));
    }
    lines.push_back({number, known->command, std::move(words)});
  }
}

void Script::Offer(const std::string& name, std::function<void()> action) {
  Offers()[name] = std::move(action);
}

void Script::Start() { world.routines.Start(Play()); }

Routine Script::Play() {
  for (const Line& line : lines) {
    try {
      co_await (this->*line.command)(line);
    } catch (const std::exception& exception) {
      error = fmt::format("{}:{}: {}", file, line.number, exception.what());
      break;
    }
  }
  done = true;
}

// --- Finding ---

Object* Script::Shown(const std::string& name) const {
  const size_t slash = name.find('/');
  Object* found = nullptr;
  // The last one is drawn on top.
  world.Root().Visit([&](Object& object) {
    if (!object.ActiveInHierarchy() || object.Destroyed() || object.name != name.substr(0, slash)) return;
    Object* match = slash == std::string::npos ? &object : object.Child(name.substr(slash + 1));
    if (match && match->ActiveInHierarchy()) found = match;
  });
  return found;
}

Object* Script::ShownText(const std::string& words) const {
  for (Text* text : world.FindAll<Text>()) {
    if (text->PlainText().find(words) != std::string::npos) return &text->object();
  }
  return nullptr;
}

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

Routine Script::Press(Vec2 from, Vec2 to, double seconds) {
  Touch(InputEvent::Type::PointerMove, from);
  Touch(InputEvent::Type::PointerDown, from);
  const int steps = from == to ? 1 : 12;
  for (int step = 1; step <= steps; ++step) {
    co_await Seconds(seconds / steps);
    Touch(InputEvent::Type::PointerMove, from + (to - from) * (static_cast<float>(step) / steps));
  }
  Touch(InputEvent::Type::PointerUp, to);
  co_await NextFrame();
}

Vec2 Script::PlaceToPress(const Line& line) const {
  const Object& target = Target(line);
  const Vec2 place = target.rect.WorldRect().Center();
  const Object* top = world.Get<Screen>().ObjectAt(place);
  if (!top) throw std::runtime_error("'" + target.name + "' can't be touched");
  if (!top->IsInside(target) && !target.IsInside(*top))
    throw std::runtime_error("'" + target.name + "' lies behind '" + top->name + "'");
  return place;
}

Routine Script::Tap(const Line& line) {
  const Vec2 place = line.words.size() > 2
                         ? Vec2{static_cast<float>(line.Number(1)), static_cast<float>(line.Number(2))}
                         : PlaceToPress(line);
  co_await Press(place, place, 0.05);
}

Routine Script::Hold(const Line& line) {
  const Vec2 place = PlaceToPress(line);
  co_await Press(place, place, line.Number(2));
}

Routine Script::Drag(const Line& line) {
  const auto number = [&](size_t index) { return static_cast<float>(line.Number(index)); };
  if (line.words.size() > 4) {
    co_await Press({number(1), number(2)}, {number(3), number(4)}, 0.25);
  } else {
    const Vec2 from = Target(line).rect.WorldRect().Center();
    co_await Press(from, from + Vec2{number(2), number(3)}, 0.25);
  }
}

Routine Script::Type(const Line& line) {
  hands.input({.type = InputEvent::Type::TextTyped, .text = line.words[1]});
  co_await NextFrame();
}

Routine Script::Key(const Line& line) {
  hands.input({.type = InputEvent::Type::KeyDown, .key = line.words[1]});
  hands.input({.type = InputEvent::Type::KeyUp, .key = line.words[1]});
  co_await NextFrame();
}

// --- Waiting and checking ---

Routine Script::Pause(const Line& line) { co_await Seconds(line.Number(1)); }

Routine Script::WaitUntil(std::function<bool()> condition, double seconds, std::string what) {
  const double end = world.clock.time + seconds;
  co_await Until([this, &condition, end] { return condition() || world.clock.time > end; });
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
  hands.shot(line.words[1]);
}

Routine Script::Size(const Line& line) {
  hands.resize({static_cast<float>(line.Number(1)), static_cast<float>(line.Number(2))});
  co_await NextFrame();
}

Routine Script::Call(const Line& line) {
  const auto offer = Offers().find(line.words[1]);
  if (offer == Offers().end()) throw std::runtime_error("the game offers no '" + line.words[1] + "'");
  offer->second();
  co_await NextFrame();
}
