#include "operator/pictures/Pictures.h"

#include <array>
#include <cmath>
#include <numbers>
#include <sstream>

#include "engine/data/Files.h"

namespace {

constexpr std::array<std::pair<const char*, const char*>, 3> fileTypes = {
    {{".png", "image/png"}, {".jpg", "image/jpeg"}, {".svg", "image/svg+xml"}}};

constexpr std::string_view newsMark = "news_", tierMark = "tier_";

struct Size {
  double width, height;
};

Size SizeOf(PictureKind kind) {
  switch (kind) {
    case PictureKind::Card:
    case PictureKind::CardBack:
      return {650, 1000};
    case PictureKind::Sleeve:
      return {640, 900};
    case PictureKind::Background:
      return {1080, 1920};
    case PictureKind::Banner:
      return {1200, 600};
    default:
      return {512, 512};
  }
}

double ScaleOf(std::string& key) {
  if (const size_t at = key.rfind("_small."); at != key.npos) {
    key.erase(at, 6);
    return 0.25;
  }
  for (const auto& [ending, scale] : {std::pair("_r", 0.5), std::pair("_q", 0.25)}) {
    const size_t at = key.ends_with(".png") ? key.size() - 6 : key.size() - 2;
    if (key.size() < 7 || key.compare(at, 2, ending) != 0) continue;
    key.erase(at, 2);
    return scale;
  }
  return 1;
}

// A card is looked at from close up, as wide as a phone's screen, or in a row of three.
double CardScale(double scale) { return scale == 1 ? 1.5 : scale == 0.5 ? 0.6 : scale; }

uint64_t SeedOf(std::string_view key) {
  uint64_t seed = 7;
  for (const unsigned char c : key) seed = seed * 131 + c;
  return seed;
}

// Every other ray around a place. Those of one length fade out where they end.
void DrawRays(SvgCanvas& canvas, double x, double y, double reach, int first, const Colour& light) {
  constexpr int count = 24;
  std::string rays;
  for (int i = first; i < count; i += 2) {
    const double angle = 2 * std::numbers::pi * i / count, half = 0.05;
    rays += fmt::format("M{:.1f} {:.1f}L{:.1f} {:.1f}L{:.1f} {:.1f}Z", x, y,
                        x + reach * std::cos(angle - half), y + reach * std::sin(angle - half),
                        x + reach * std::cos(angle + half), y + reach * std::sin(angle + half));
  }
  canvas.Path(rays, canvas.Outwards({{0, light, 0.5}, {50, light, 0.4}, {100, light, 0}}));
}

void DrawHalo(SvgCanvas& canvas, double x, double y, double size, const Subject& subject) {
  const Colour light =
      subject.splendour >= 3 ? Colour{46, 0.95, 0.72} : subject.colour.Turned(15).With(0.9, 0.82);
  canvas.Circle(x, y, size * 0.95, canvas.Outwards({{0, light, 0.6}, {50, light, 0.25}, {100, light, 0}}));
  if (subject.splendour >= 2) {
    DrawRays(canvas, x, y, size * 0.95, 0, light);
    DrawRays(canvas, x, y, size * 0.78, 1, light);
  }
  if (subject.splendour >= 1) canvas.Ring(x, y, size * 0.68, light.Hex(), size * 0.012, 0.8);
  if (subject.splendour >= 3) canvas.Ring(x, y, size * 0.72, light.Hex(), size * 0.006, 0.8);
}

}  // namespace

Pictures::Pictures(const std::filesystem::path& files)
    : pictures(files / "content/pictures"),
      drawings(files / "pictures"),
      subjects(files / "pictures/subjects.txt", files / "content") {}

Response Pictures::Find(const std::string& key) const {
  std::string name = key;
  const double scale = ScaleOf(name);
  std::optional<Response> response = FindFile(key);
  if (!response) response = FindFile(name);
  // A new pack looks like the plain one until it has a drawing of its own.
  if (!response && name.starts_with("pack_")) response = FindFile("pack_cards");
  if (!response) response.emplace(Draw(name, scale), "image/svg+xml");
  response->headers["Cache-Control"] = "public, max-age=86400";
  return std::move(*response);
}

std::optional<Response> Pictures::FindFile(const std::string& key) const {
  std::string name = key.substr(0, key.rfind(".png"));
  for (char& c : name) {
    if (!std::isalnum(static_cast<unsigned char>(c)) && c != '-') c = '_';
  }
  for (const auto& [ending, type] : fileTypes) {
    const std::filesystem::path file = pictures / (name + ending);
    std::error_code tooLong;
    if (std::filesystem::exists(file, tooLong)) return Response(ReadFile(file), type);
  }
  return {};
}

std::string Pictures::Draw(const std::string& key, double scale) const {
  if (key.starts_with(newsMark)) return DrawNews(key, scale);
  if (key.starts_with(tierMark)) return DrawTier(key, scale);
  Subject subject = subjects.Find(key);
  Random random(SeedOf(key));
  const Size size = SizeOf(subject.kind);
  SvgCanvas canvas(size.width, size.height);
  switch (subject.kind) {
    case PictureKind::Icon:
      drawings.Draw(canvas, subject.drawing, 256, 256, 450);
      break;
    case PictureKind::Logo:
      DrawMedal(canvas, subject);
      break;
    case PictureKind::CardBack:
    case PictureKind::Sleeve:
      DrawPattern(canvas, subject);
      break;
    case PictureKind::Card:
      DrawCard(canvas, subject, random);
      break;
    default:
      DrawScene(canvas, subject, random);
  }
  return canvas.Finish(subject.kind == PictureKind::Card ? CardScale(scale) : scale);
}

void Pictures::DrawScenery(SvgCanvas& canvas, const Subject& subject, Random& random) const {
  if (!subject.scenery.empty()) return drawings.DrawScenery(canvas, subject.scenery);
  const int light = random.Int(1, Drawings::sceneryLights + 1);
  drawings.DrawScenery(canvas, fmt::format("{}{}", subject.album, light), random.Fraction() < 0.5);
}

void Pictures::DrawScene(SvgCanvas& canvas, const Subject& subject, Random& random) const {
  const double w = canvas.width, h = canvas.height;
  DrawScenery(canvas, subject, random);
  if (subject.kind == PictureKind::Background) return;
  const double size = std::min(w, h) * 0.84;
  const double y = subject.kind == PictureKind::Avatar ? h - size / 2 : h * 0.48;  // shoulders reach the edge
  DrawHalo(canvas, w / 2, y, size, subject);
  drawings.Draw(canvas, subject.drawing, w / 2, y, size);
}

// "news_SEA_bluewhale_orca_octopus": an album's landscape, its hero, and who stands beside.
std::string Pictures::DrawNews(const std::string& key, double scale) const {
  SvgCanvas canvas(1200, 711);
  std::istringstream words(key.substr(newsMark.size()));
  std::string album, name;
  std::getline(words, album, '_');
  drawings.DrawScenery(canvas, fmt::format("{}{}", album, 1 + SeedOf(key) % Drawings::sceneryLights));
  std::vector<std::string> cast;
  while (std::getline(words, name, '_') && cast.size() < 3)
    if (drawings.Exists(name)) cast.push_back(name);
  constexpr struct {
    double x, y, size;
  } places[] = {{600, 345, 560}, {205, 470, 330}, {1000, 480, 330}};
  DrawHalo(canvas, places[0].x, places[0].y, places[0].size, {.colour = {200, 0.7, 0.5}, .splendour = 2});
  for (size_t i = cast.size(); i-- > 0;)  // the hero last, in front
    drawings.Draw(canvas, cast[i], places[i].x, places[i].y, places[i].size, i == 2);
  return canvas.Finish(scale);
}

// "tier_won_gold": a league's medal once it is "won", while it is the "current" one, or still "ahead".
std::string Pictures::DrawTier(const std::string& key, double scale) const {
  SvgCanvas canvas(600, 600);
  const size_t blank = std::min(key.find('_', tierMark.size()), key.size() - 1);
  const std::string scene = "tier" + key.substr(tierMark.size(), blank - tierMark.size());
  for (const auto& [name, y, size] : {std::tuple(scene + "back", 300, 600),
                                      {"league" + key.substr(blank + 1), 286, 430},
                                      {scene + "front", 300, 600}})
    if (drawings.Exists(name)) drawings.Draw(canvas, name, 300, y, size);
  return canvas.Finish(scale);
}

// The subject stands in the upper two thirds: the name and text of its card lie below.
void Pictures::DrawCard(SvgCanvas& canvas, const Subject& subject, Random& random) const {
  const double w = canvas.width, middle = w / 2;
  DrawScenery(canvas, subject, random);
  if (drawings.IsScene(subject.drawing)) {
    drawings.Draw(canvas, subject.drawing, middle, 330, w * 1.04);
  } else {
    DrawHalo(canvas, middle, 335, 500, subject);
    double size = 500, y = 340;
    if (drawings.IsBust(subject.drawing)) {
      size = drawings.IsWideBust(subject.drawing) ? 540 : 640;
      y = 740 - size / 2;  // it ends behind the card's name
    }
    drawings.Draw(canvas, subject.drawing, middle, y, size);
  }
}

void Pictures::DrawMedal(SvgCanvas& canvas, const Subject& subject) const {
  if (subject.drawing.starts_with("album")) {  // a medal already
    drawings.Draw(canvas, subject.drawing, 256, 256, 512);
    return;
  }
  const Colour& colour = subject.colour;
  canvas.Circle(256, 256, 250,
                canvas.Downwards({{0, {46, 0.8, 0.78}}, {50, {40, 0.7, 0.5}}, {100, {34, 0.7, 0.34}}}));
  canvas.Circle(256, 256, 226,
                canvas.Downwards({{0, colour.With(0.7, 0.24)}, {100, colour.Turned(25).With(0.75, 0.5)}}));
  canvas.Ring(256, 256, 214, colour.Turned(10).With(0.8, 0.8).Hex(), 3, 0.6);
  canvas.Circle(256, 256, 200,
                canvas.Outwards({{0, colour.With(0.9, 0.85), 0.8}, {100, colour.With(0.9, 0.7), 0}}));
  drawings.Draw(canvas, subject.drawing, 256, 256, 320);
}

void Pictures::DrawPattern(SvgCanvas& canvas, const Subject& subject) const {
  const double w = canvas.width, h = canvas.height, edge = w * 0.045;
  const Colour& colour = subject.colour;
  const std::string gold = Colour{44, 0.75, 0.66}.Hex();
  canvas.Rectangle(0, 0, w, h,
                   canvas.Downwards({{0, colour.With(0.6, 0.3)}, {100, colour.Turned(30).With(0.65, 0.13)}}),
                   1, w * 0.07);
  std::string diamonds;
  const double step = w / 8;
  for (int row = 1; (row + 1) * step / 2 < h; ++row) {  // whole ones only, as the corners are round
    for (int column = 1 - row % 2; column < 8; ++column) {
      const double x = (column + (row % 2) * 0.5) * step, y = row * step / 2;
      diamonds +=
          fmt::format("M{:.1f} {:.1f}l{:.1f} {:.1f}l{:.1f} {:.1f}l{:.1f} {:.1f}Z", x, y - step * 0.42,
                      step * 0.42, step * 0.42, -step * 0.42, step * 0.42, -step * 0.42, -step * 0.42);
    }
  }
  canvas.Line(diamonds, colour.Turned(15).With(0.7, 0.6).Hex(), 2.5, 0.35);
  const auto frame = [&](double inset, double thickness) {
    canvas.Line(fmt::format("M{0:.1f} {0:.1f}L{1:.1f} {0:.1f}L{1:.1f} {2:.1f}L{0:.1f} {2:.1f}Z", inset,
                            w - inset, h - inset),
                gold, thickness);
  };
  frame(edge, w * 0.014);
  frame(edge * 1.8, w * 0.005);
  for (const double x : {edge * 1.8, w - edge * 1.8}) {
    for (const double y : {edge * 1.8, h - edge * 1.8}) canvas.Circle(x, y, w * 0.024, gold);
  }
  canvas.Circle(w / 2, h / 2, w * 0.34, colour.With(0.6, 0.12).Hex());
  canvas.Ring(w / 2, h / 2, w * 0.34, gold, w * 0.014);
  canvas.Ring(w / 2, h / 2, w * 0.31, gold, w * 0.004);
  drawings.Draw(canvas, subject.drawing, w / 2, h / 2, w * 0.42);
}
