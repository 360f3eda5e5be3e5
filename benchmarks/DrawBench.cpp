#include <benchmark/benchmark.h>

#include "engine/data/Files.h"
#include "engine/draw/Font.h"
#include "engine/draw/Rasterizer.h"
#include "engine/platform/Platform.h"

namespace {

// A full phone screen: 50 cards with a picture, a rounded frame and a line of text each.
class Screen {
 public:
  Screen() {
    InstallPlatform();
    face = FontLibrary::Get().Open(ProjectRoot().string() + "/assets/fonts/Manrope-SemiBold.ttf", 30);
    for (int i = 0; i < 50; i++) {
      TexturePtr picture = Texture::Create(300, 420);
      for (int p = 0; p < 300 * 420; p++) {
        picture->Pixels()[p] = 0xff000000 | static_cast<uint32_t>(p * (i + 1) * 2654435761u >> 8);
      }
      picture->Changed();
      pictures.push_back(picture);
    }
    frame.Resize(1080, 1920);
  }

  // `offset` moves everything, `nudge` one card.
  void Record(Vec2 offset, float nudge) {
    list.Clear();
    list.AddShape({}, {.rect = {0, 0, 1080, 1920},
                       .fill = Fill::Vertical(Color::Hex("#2b2060"), Color::Hex("#0a0718"))});
    for (int i = 0; i < 50; i++) {
      Vec2 corner = offset + Vec2{static_cast<float>(i % 5) * 212 + 16, static_cast<float>(i / 5) * 190 + 10};
      if (i == 22) corner.x += nudge;
      Matrix place = Matrix::Move(corner);
      list.AddShape({.transform = place},
                    {.rect = {-6, -6, 212, 186},
                     .radii = Corners::All(14),
                     .fill = Fill::Vertical(Color::Hex("#6a4dff"), Color::Hex("#27157a")),
                     .borderWidth = 3,
                     .border = Fill::Plain(Color::Hex("#ffd36b"))});
      list.AddQuad({.transform = place, .texture = pictures[i]}, {.rect = {0, 0, 200, 174}});
      AddText(place * Matrix::Move({8, 150}), "Coral Reef 12");
    }
  }

  DisplayList list;
  FrameBuffer frame;
  Rasterizer rasterizer;

 private:
  void AddText(const Matrix& place, std::string_view text) {
    std::vector<Quad> quads;
    TexturePtr atlas;
    float pen = 0;
    for (char c : text) {
      const Glyph& glyph = face->Find(static_cast<char32_t>(c));
      if (glyph.atlas) {
        quads.push_back({.rect = glyph.rect.Moved({pen, 0}), .uv = glyph.uv});
        atlas = glyph.atlas;
      }
      pen += glyph.advance;
    }
    list.AddQuads({.transform = place, .texture = atlas, .snap = true}, quads);
  }

  FontFacePtr face;
  std::vector<TexturePtr> pictures;
};

void FullRedraw(benchmark::State& state) {
  Screen screen;
  float shift = 0;
  for (auto _ : state) {
    shift = shift > 3 ? 0 : shift + 0.37f;  // between pixels, so that nothing is a plain copy
    screen.Record({shift, shift}, 0);
    screen.rasterizer.Forget();
    screen.rasterizer.Draw(screen.list, screen.frame);
  }
}

void OneCardMoves(benchmark::State& state) {
  Screen screen;
  float shift = 0;
  for (auto _ : state) {
    shift = shift > 3 ? 0 : shift + 0.37f;
    screen.Record({}, shift);
    screen.rasterizer.Draw(screen.list, screen.frame);
  }
}

void NothingChanges(benchmark::State& state) {
  Screen screen;
  for (auto _ : state) {
    screen.Record({}, 0);
    screen.rasterizer.Draw(screen.list, screen.frame);
  }
}

void DialogOverMovingScreen(benchmark::State& state) {
  Screen screen;
  float shift = 0;
  for (auto _ : state) {
    shift = shift > 3 ? 0 : shift + 0.37f;
    screen.Record({shift, 0}, 0);
    screen.list.AddBackdrop({0, 0, 1080, 1920}, 24, Color::Black(0.4f));
    screen.rasterizer.Draw(screen.list, screen.frame);
  }
}

BENCHMARK(FullRedraw)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();
BENCHMARK(OneCardMoves)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();
BENCHMARK(NothingChanges)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();
BENCHMARK(DialogOverMovingScreen)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

}  // namespace
