/*
 * Times the rasterizer on a wall of cards, from a full redraw down to a frame in which nothing
 * changes. Each pass records the whole screen into the display list, which is cleared first, and
 * then draws it into the frame buffer. The list, the buffer and the rasterizer live as long as the
 * benchmark, so what separates the cases is how much differs from the pass before. The wall is the
 * one the cairo benchmarks draw.
 */
#include <benchmark/benchmark.h>

#include "benchmarks/CardWall.h"
#include "engine/draw/Font.h"
#include "engine/draw/Rasterizer.h"
#include "engine/draw/Workers.h"
#include "engine/platform/Platform.h"

namespace {

class Screen {
 public:
  Screen() {
    InstallPlatform();
    Workers::Shared().resting = true;
    face = FontLibrary::Get().Open(CardWall::Font(), CardWall::textSize);
    frame.Resize(CardWall::width, CardWall::height);
  }

  // `offset` moves everything, `nudge` one card.
  void Record(Vec2 offset, float nudge) {
    list.Clear();
    AddSky();
    // Card 22 is in column 2 and row 4, at (440, 770), well inside the screen. It alone gets the
    // nudge, sideways.
    for (int i = 0; i < CardWall::count; i++)
      AddCard(i, CardWall::PlaceOf(i) + offset + Vec2{i == 22 ? nudge : 0, 0});
  }

  void RecordTurning(float radians) {
    list.Clear();
    AddSky();
    const Vec2 center{CardWall::width / 2, CardWall::height / 2};
    // The matrices apply from right to left: the picture turns about the origin, its own centre,
    // and is then moved to the middle of the screen. It is recorded before the cards so that they
    // lie on top.
    list.AddQuad({.transform = Matrix::Move(center) * Matrix::Turn(radians),
                  .texture = wall.pictures[0],
                  .opacity = CardWall::turningOpacity},
                 {.rect = CardWall::turning});
    // Every third card is drawn, from 0 to 48, which makes 17.
    for (int i = 0; i < CardWall::count; i++)
      if (CardWall::LiesOnIt(i)) AddCard(i, CardWall::PlaceOf(i));
  }

  DisplayList list;
  FrameBuffer frame;
  Rasterizer rasterizer;

 private:
  void AddSky() {
    list.AddShape({}, {.rect = {0, 0, CardWall::width, CardWall::height},
                       .fill = Fill::Vertical(CardWall::sky[0], CardWall::sky[1])});
  }
  void AddCard(int index, Vec2 corner) {
    const Matrix place = Matrix::Move(corner);
    list.AddShape({.transform = place}, {.rect = CardWall::frame,
                                         .radii = Corners::All(CardWall::radius),
                                         .fill = Fill::Vertical(CardWall::back[0], CardWall::back[1]),
                                         .borderWidth = CardWall::border,
                                         .border = Fill::Plain(CardWall::gold)});
    list.AddQuad({.transform = place, .texture = wall.pictures[index]}, {.rect = CardWall::picture});
    AddText(place * Matrix::Move(CardWall::textStart), CardWall::text);
  }
  // Lays out one line from left to right, with the pen at the start of the next glyph. Each byte
  // is taken as a character, so the text must be plain ASCII.
  void AddText(const Matrix& place, std::string_view text) {
    std::vector<Quad> quads;
    TexturePtr atlas;
    float pen = 0;
    for (char c : text) {
      const Glyph& glyph = face->Find(static_cast<char32_t>(c));
      // A glyph without an atlas, as a space may be, draws nothing but still moves the pen.
      if (glyph.atlas) {
        quads.push_back({.rect = glyph.rect.Moved({pen, 0}), .uv = glyph.uv});
        atlas = glyph.atlas;
      }
      pen += glyph.advance;
    }
    // The call takes one texture for all its quads, so the glyphs of a line must share an atlas.
    list.AddQuads({.transform = place, .texture = atlas, .snap = true}, quads);
  }

  FontFacePtr face;
  CardWall wall;
};

void FullRedraw(benchmark::State& state) {
  Screen screen;
  float shift = 0;
  for (auto _ : state) {
    shift = shift > 3 ? 0 : shift + 0.37f;  // between pixels, so that nothing is a plain copy
    screen.Record({shift, shift}, 0);
    // Comes before each draw so that nothing kept from the last pass can spare work. The other
    // benchmarks leave it out, since there the reuse is part of what is timed.
    screen.rasterizer.Forget();
    screen.rasterizer.Draw(screen.list, screen.frame);
  }
}

void OneCardMoves(benchmark::State& state) {
  Screen screen;
  float shift = 0;
  for (auto _ : state) {
    shift = shift > 3 ? 0 : shift + 0.37f;
    // The empty offset keeps the sky and 49 cards in place while one card shifts by a fraction of
    // a pixel.
    screen.Record({}, shift);
    screen.rasterizer.Draw(screen.list, screen.frame);
  }
}

void PictureTurnsBeneath(benchmark::State& state) {
  Screen screen;
  float turn = 0;
  for (auto _ : state) {
    screen.RecordTurning(turn += CardWall::turn);
    screen.rasterizer.Draw(screen.list, screen.frame);
  }
}

void NothingChanges(benchmark::State& state) {
  Screen screen;
  for (auto _ : state) {
    // The same list is built again each time, so the result includes the cost of recording it.
    screen.Record({}, 0);
    screen.rasterizer.Draw(screen.list, screen.frame);
  }
}

// A popup opens over it: the blur grows from nothing to its full width.
void DialogOverMovingScreen(benchmark::State& state) {
  Screen screen;
  float shift = 0;
  for (auto _ : state) {
    shift = shift > 3 ? 0 : shift + 0.37f;
    screen.Record({shift, 0}, 0);
    // Added last, to lie over all the cards. They move beneath it on each pass, so the blurred
    // picture is a different one every time.
    screen.list.AddBackdrop({0, 0, CardWall::width, CardWall::height}, static_cast<float>(state.range(0)),
                            Color::Black(0.4f));
    screen.rasterizer.Draw(screen.list, screen.frame);
  }
}

BENCHMARK(FullRedraw)->Unit(benchmark::kMillisecond);
BENCHMARK(OneCardMoves)->Unit(benchmark::kMillisecond);
BENCHMARK(PictureTurnsBeneath)->Unit(benchmark::kMillisecond);
BENCHMARK(NothingChanges)->Unit(benchmark::kMillisecond);
// Three widths of blur stand for stages of the popup's opening.
BENCHMARK(DialogOverMovingScreen)->ArgName("blur")->Arg(2)->Arg(8)->Arg(24)->Unit(benchmark::kMillisecond);

}  // namespace
