#include "operator/pictures/Scenery.h"

#include <cmath>
#include <numbers>

namespace {

constexpr double fullTurn = 2 * std::numbers::pi;

struct Scene {
  Canvas& canvas;
  Colour colour;
  Random& random;
  double w, h;

  std::string Shade(double lightness, double turn = 0, double saturation = 0.6) const {
    return colour.Turned(turn).With(saturation, lightness).Hex();
  }
  // From 0 to 1, of the width and the height.
  double X(double part) const { return part * w; }
  double Y(double part) const { return part * h; }

  void Sky(double top, double bottom, double turn = 0) {
    canvas.Rectangle(0, 0, w, h,
                     canvas.Downwards({{0, colour.Turned(-turn).With(0.75, top)},
                                       {60, colour.With(0.7, (top + bottom) / 2)},
                                       {100, colour.Turned(turn).With(0.75, bottom)}}));
  }
  void Glow(double x, double y, double radius, double lightness, double opacity, double turn = 20) {
    const Colour light = colour.Turned(turn).With(0.9, lightness);
    canvas.Circle(X(x), Y(y), radius * w,
                  canvas.Outwards({{0, light, opacity}, {55, light, opacity * 0.35}, {100, light, 0}}));
  }
  void Disc(double x, double y, double radius, double lightness, double turn = 25) {
    Glow(x, y, radius * 3.2, lightness, 0.6, turn);
    canvas.Circle(X(x), Y(y), radius * w, Shade(lightness, turn, 0.95));
  }
  void Dots(int count, double lowest, double least, double greatest, double lightness) {
    for (int i = 0; i < count; ++i) {
      const double size = random.Between(least, greatest);
      canvas.Circle(X(random.Fraction()), Y(random.Fraction() * lowest), size * w, Shade(lightness, 10, 0.8),
                    random.Between(0.3, 0.95));
    }
  }
  // A soft ridge from edge to edge, filled down to the ground.
  void Hills(double height, double swing, const std::string& fill, double opacity = 1) {
    const double phase = random.Between(0, fullTurn), waves = random.Between(0.8, 1.6);
    std::string path = fmt::format("M0 {:.0f}", h);
    constexpr int steps = 24;
    for (int i = 0; i <= steps; ++i) {
      const double x = static_cast<double>(i) / steps;
      const double y = height + swing * std::sin(phase + x * waves * fullTurn) +
                       swing * 0.4 * std::sin(phase * 3 + x * 11);
      path += fmt::format("L{:.1f} {:.1f}", X(x), Y(y));
    }
    canvas.Path(path + fmt::format("L{:.0f} {:.0f}Z", w, h), fill, opacity);
  }
  void Peaks(double height, double swing, int count, const std::string& fill, const std::string& snow) {
    std::string ridge = fmt::format("M0 {:.0f}L0 {:.1f}", h, Y(height));
    std::string caps;
    for (int i = 0; i < count; ++i) {
      const double step = w / count, top = Y(height - swing * random.Between(0.5, 1));
      const double x = step * (i + random.Between(0.35, 0.65)),
                   valley = Y(height - swing * 0.15 * random.Fraction());
      ridge += fmt::format("L{:.1f} {:.1f}L{:.1f} {:.1f}", x, top, step * (i + 1), valley);
      const double cap = (valley - top) * 0.28, slope = step * 0.5 * 0.28;
      caps += fmt::format("M{0:.1f} {1:.1f}l{2:.1f} {3:.1f}l{4:.1f} {5:.1f}l{4:.1f} {6:.1f}l{4:.1f} {5:.1f}Z",
                          x, top, slope, cap, -slope * 0.66, -cap * 0.3, cap * 0.35);
    }
    canvas.Path(ridge + fmt::format("L{:.0f} {:.0f}Z", w, h), fill);
    if (!snow.empty()) canvas.Path(caps, snow, 0.85);
  }
  void Rays(double x, double y, int count, double reach, double opacity) {
    std::string path;
    const double first = random.Between(0, 1);
    for (int i = 0; i < count; ++i) {
      const double angle = (i + first) * fullTurn / count, half = fullTurn / count / 4;
      path +=
          fmt::format("M{:.1f} {:.1f}L{:.1f} {:.1f}L{:.1f} {:.1f}Z", X(x), Y(y),
                      X(x) + reach * w * std::cos(angle - half), Y(y) + reach * w * std::sin(angle - half),
                      X(x) + reach * w * std::cos(angle + half), Y(y) + reach * w * std::sin(angle + half));
    }
    canvas.Path(path, Shade(0.8, 20, 0.9), opacity);
  }

  void Sea() {
    Sky(0.5, 0.1, 12);
    Glow(0.5, 0, 0.9, 0.8, 0.7, -10);
    for (int i = 0; i < 6; ++i) {
      const double x = random.Between(-0.1, 1), drift = random.Between(0.05, 0.3),
                   width = random.Between(0.04, 0.12);
      canvas.Path(fmt::format("M{:.1f} 0L{:.1f} 0L{:.1f} {:.1f}L{:.1f} {:.1f}Z", X(x), X(x + width),
                              X(x + width * 2.6 + drift), Y(0.85), X(x + drift), Y(0.85)),
                  Shade(0.85, -10, 0.9), 0.09);
    }
    Hills(0.72, 0.04, Shade(0.22), 0.8);
    for (int i = 0; i < 9; ++i) Kelp(random.Fraction(), random.Between(0.18, 0.5), 0.16 + 0.02 * (i % 4));
    Hills(0.86, 0.03, Shade(0.13, 8));
    for (int i = 0; i < 26; ++i) {
      const double x = X(random.Fraction()), y = Y(random.Fraction() * 0.85),
                   size = w * random.Between(0.004, 0.018);
      canvas.Ring(x, y, size, Shade(0.85, -10, 0.9), w * 0.003, 0.7);
    }
  }
  void Kelp(double x, double height, double lightness) {
    std::string stem = fmt::format("M{:.1f} {:.1f}", X(x), Y(0.95));
    const int bends = 6;
    for (int i = 1; i <= bends; ++i) {
      const double side = i % 2 ? 0.03 : -0.03, y = 0.95 - height * i / bends;
      stem += fmt::format("Q{:.1f} {:.1f} {:.1f} {:.1f}", X(x + side), Y(y + height / bends / 2), X(x), Y(y));
    }
    canvas.Line(stem, Shade(lightness, -30, 0.6), w * 0.018, 0.9);
  }

  void Space() {
    Sky(0.05, 0.16, 25);
    for (int i = 0; i < 4; ++i)
      Glow(random.Fraction(), random.Between(0.1, 0.8), random.Between(0.3, 0.6), 0.5, 0.4,
           random.Between(-70, 70));
    Dots(110, 1, 0.0008, 0.0035, 0.92);
    const double x = random.Fraction() < 0.5 ? 0.16 : 0.84;
    Disc(x, random.Between(0.1, 0.22), random.Between(0.03, 0.06), 0.75, random.Between(-60, 60));
    const double radius = 1.05 * w, top = Y(0.86);
    canvas.Circle(w / 2, top + radius, radius * 1.035, Shade(0.7, 15, 0.95), 0.35);
    canvas.Circle(w / 2, top + radius, radius,
                  canvas.Downwards({{0, colour.With(0.7, 0.45)}, {12, colour.With(0.7, 0.12)}}));
  }

  void Land() {
    Sky(0.42, 0.72, 25);
    Disc(random.Between(0.2, 0.8), 0.26, 0.09, 0.88, -30);
    for (int i = 0; i < 4; ++i) Cloud(random.Fraction(), random.Between(0.06, 0.38));
    Hills(0.58, 0.04, Shade(0.42, 10, 0.45));
    for (int i = 0; i < 14; ++i) Tree(random.Fraction(), random.Between(0.62, 0.68), 0.3, 0.06);
    Hills(0.7, 0.04, Shade(0.3, 5, 0.55));
    for (int i = 0; i < 7; ++i) Tree(random.Fraction(), random.Between(0.8, 0.84), 0.19, 0.13);
    Hills(0.85, 0.025, Shade(0.16, 5, 0.6));
  }
  void Cloud(double x, double y) {
    for (const double offset : {-0.05, 0.0, 0.05})
      canvas.Circle(X(x + offset), Y(y), w * (offset == 0.0 ? 0.05 : 0.035), "#ffffff", 0.28);
    canvas.Rectangle(X(x - 0.085), Y(y), X(0.17), w * 0.035, "#ffffff", 0.28, w * 0.0175);
  }
  void Tree(double x, double ground, double lightness, double size) {
    const double tall = size * w;
    canvas.Rectangle(X(x) - tall * 0.05, Y(ground) - tall * 0.4, tall * 0.1, tall * 0.7,
                     Shade(lightness * 0.6, -30, 0.5));
    canvas.Circle(X(x), Y(ground) - tall * 0.7, tall * 0.4, Shade(lightness));
    canvas.Circle(X(x) - tall * 0.12, Y(ground) - tall * 0.82, tall * 0.2, Shade(lightness * 1.3, -10));
  }

  void Prehistory() {
    Sky(0.2, 0.62, 22);
    Disc(random.Between(0.25, 0.75), 0.34, 0.14, 0.75, 15);
    const double x = random.Fraction() < 0.5 ? 0.22 : 0.78;
    for (int i = 0; i < 6; ++i)
      canvas.Circle(X(x + 0.025 * i), Y(0.42 - 0.06 * i), w * (0.035 + 0.018 * i), Shade(0.25, -10, 0.25),
                    0.4 - 0.04 * i);
    canvas.Path(fmt::format("M{:.1f} {:.1f}L{:.1f} {:.1f}L{:.1f} {:.1f}L{:.1f} {:.1f}Z", X(x - 0.34), Y(0.78),
                            X(x - 0.05), Y(0.45), X(x + 0.05), Y(0.45), X(x + 0.34), Y(0.78)),
                Shade(0.24, -5, 0.5));
    Hills(0.7, 0.03, Shade(0.18, -10, 0.5));
    for (int i = 0; i < 5; ++i) Fern(random.Fraction(), random.Between(0.22, 0.36), 0.14);
    Hills(0.88, 0.02, Shade(0.09, -10, 0.5));
    for (int i = 0; i < 4; ++i)
      Fern(i % 2 ? random.Between(-0.05, 0.12) : random.Between(0.88, 1.05), 0.5, 0.06);
  }
  void Fern(double x, double height, double lightness) {
    const double foot = Y(1), top = Y(1 - height * 0.75), reach = height * w * 0.5;
    canvas.Line(fmt::format("M{0:.1f} {1:.1f}L{0:.1f} {2:.1f}", X(x), foot, top), Shade(lightness, -20, 0.4),
                w * 0.016);
    std::string fronds;
    for (int i = -3; i <= 3; ++i) {
      const double side = i / 3.0, drop = std::abs(side) * reach * 0.55 - reach * 0.25;
      fronds += fmt::format("M{:.1f} {:.1f}Q{:.1f} {:.1f} {:.1f} {:.1f}Q{:.1f} {:.1f} {:.1f} {:.1f}Z", X(x),
                            top, X(x) + side * reach * 0.6, top - reach * 0.5, X(x) + side * reach,
                            top + drop, X(x) + side * reach * 0.5, top - reach * 0.22, X(x), top);
    }
    canvas.Path(fronds, Shade(lightness, 45, 0.45));
  }

  void Mountains() {
    Sky(0.3, 0.78, 18);
    Disc(random.Between(0.2, 0.8), 0.2, 0.06, 0.93, -40);
    Peaks(0.56, 0.28, 4, Shade(0.5, 5, 0.35), "#ffffff");
    canvas.Rectangle(0, Y(0.4), w, Y(0.2),
                     canvas.Downwards({{0, colour.With(0.4, 0.85), 0},
                                       {50, colour.With(0.4, 0.85), 0.5},
                                       {100, colour.With(0.4, 0.85), 0}}));
    Peaks(0.7, 0.22, 5, Shade(0.33, 0, 0.4), Shade(0.8, 0, 0.3));
    Peaks(0.84, 0.13, 7, Shade(0.2, 0, 0.45), "");
    Hills(0.9, 0.015, Shade(0.12));
  }

  void City() {
    Sky(0.1, 0.42, 30);
    Glow(0.5, 0.66, 0.7, 0.7, 0.7, 30);
    Dots(40, 0.5, 0.001, 0.003, 0.9);
    for (const double lightness : {0.26, 0.15}) {
      for (double x = -0.02; x < 1;) {
        const double width = random.Between(0.07, 0.15),
                     top = random.Between(0.38, 0.58) + (0.26 - lightness);
        canvas.Rectangle(X(x), Y(top), X(width), Y(0.75 - top), Shade(lightness, 0, 0.4));
        for (double wx = x + 0.015; wx < x + width - 0.015; wx += 0.022) {
          for (double wy = top + 0.015; wy < 0.72; wy += 0.022) {
            if (random.Fraction() < 0.3)
              canvas.Rectangle(X(wx), Y(wy), w * 0.01, w * 0.014, Shade(0.75, 35, 0.95), 0.8);
          }
        }
        x += width;
      }
    }
    canvas.Rectangle(0, Y(0.75), w, Y(0.25),
                     canvas.Downwards({{0, colour.With(0.5, 0.22)}, {100, colour.With(0.6, 0.06)}}));
    std::string grid;
    for (int i = -8; i <= 8; ++i)
      grid += fmt::format("M{:.1f} {:.1f}L{:.1f} {:.1f}", X(0.5 + i * 0.06), Y(0.75), X(0.5 + i * 0.3), h);
    for (const double y : {0.765, 0.79, 0.83, 0.89, 0.97})
      grid += fmt::format("M0 {0:.1f}L{1:.1f} {0:.1f}", Y(y), w);
    canvas.Line(grid, Shade(0.6, 25, 0.9), w * 0.0025, 0.7);
  }

  void Laboratory() {
    Sky(0.12, 0.36, 25);
    Glow(0.5, 0.45, 0.75, 0.6, 0.6, 10);
    std::string cells;
    const double size = w * 0.085;
    for (int row = 0; row * size * 1.5 < h + size; ++row) {
      for (int column = 0; column < 8; ++column) {
        if (random.Fraction() < 0.45) continue;
        const double x = (column + (row % 2) * 0.5) * size * 1.732, y = row * size * 1.5;
        for (int i = 0; i < 6; ++i) {
          const double angle = (i + 0.5) * fullTurn / 6;
          cells += fmt::format("{}{:.1f} {:.1f}", i ? "L" : "M", x + size * std::cos(angle),
                               y + size * std::sin(angle));
        }
        cells += "Z";
      }
    }
    canvas.Line(cells, Shade(0.75, 10, 0.8), w * 0.004, 0.28);
    for (int i = 0; i < 16; ++i) {
      const double x = X(random.Fraction()), y = Y(random.Fraction()),
                   radius = w * random.Between(0.008, 0.03);
      canvas.Circle(x, y, radius, Shade(0.65, random.Between(-50, 50), 0.8), 0.5);
      canvas.Circle(x - radius * 0.3, y - radius * 0.3, radius * 0.35, "#ffffff", 0.5);
    }
  }

  void Studio() {
    Sky(0.2, 0.5, 40);
    for (int i = 0; i < 13; ++i) {
      const double y = random.Between(-0.1, 1.05), bend = random.Between(-0.3, 0.3),
                   tilt = random.Between(-0.25, 0.25);
      canvas.Line(fmt::format("M{:.1f} {:.1f}C{:.1f} {:.1f} {:.1f} {:.1f} {:.1f} {:.1f}", X(-0.1), Y(y),
                              X(0.3), Y(y + bend), X(0.7), Y(y - bend + tilt), X(1.1), Y(y + tilt)),
                  Shade(random.Between(0.3, 0.7), random.Between(-90, 90), 0.75),
                  w * random.Between(0.02, 0.11), 0.4);
    }
    for (int i = 0; i < 34; ++i)
      canvas.Circle(X(random.Fraction()), Y(random.Fraction()), w * random.Between(0.003, 0.016),
                    Shade(0.72, random.Between(-120, 120), 0.9), 0.75);
  }

  void Desert() {
    Sky(0.34, 0.74, 14);
    Rays(0.5, 0.4, 16, 1.5, 0.13);
    Disc(0.5, 0.4, 0.13, 0.88, 5);
    Hills(0.58, 0.03, Shade(0.5, -8, 0.55));
    Hills(0.68, 0.04, Shade(0.4, -14, 0.6));
    Hills(0.79, 0.04, Shade(0.28, -18, 0.6));
    for (int i = 1; i < 15; ++i) {
      const double part = i / 14.0;
      canvas.Circle(X(0.1 + 0.75 * part), Y(0.95 - 0.22 * part + 0.04 * std::sin(part * 9)),
                    w * 0.007 * (1.3 - part), Shade(0.9, 0, 0.9), 0.8);
    }
    Hills(0.93, 0.015, Shade(0.16, -20, 0.6));
  }
};

}  // namespace

void DrawScenery(Canvas& canvas, const std::string& album, const Colour& colour, Random& random) {
  Scene scene{canvas, colour, random, canvas.width, canvas.height};
  constexpr struct {
    const char* album;
    void (Scene::*draw)();
  } scenes[] = {{"SEA", &Scene::Sea},       {"SPA", &Scene::Space},  {"PAL", &Scene::Prehistory},
                {"GEO", &Scene::Mountains}, {"TECH", &Scene::City},  {"SCI", &Scene::Laboratory},
                {"ARTS", &Scene::Studio},   {"EXP", &Scene::Desert}, {"LOL", &Scene::Land}};
  for (const auto& known : scenes) {
    if (album == known.album) return (scene.*known.draw)();
  }
  scene.Land();
}
