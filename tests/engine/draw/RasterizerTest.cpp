#include "engine/draw/Rasterizer.h"

#include <gtest/gtest.h>

#include <random>

namespace {

constexpr uint32_t Black = 0xff000000, White = 0xffffffff;

Quad Box(Rect rect, const Color& color = Color::White()) {
  Quad quad{.rect = rect};
  quad.SetColor(color);
  return quad;
}

FrameBuffer Drawn(const DisplayList& list, int width = 32, int height = 32) {
  FrameBuffer frame;
  frame.Resize(width, height);
  Rasterizer().Draw(list, frame);
  return frame;
}

// Lights up all pixels of 20 x 20 round a turned centre, from pieces that only meet.
void ExpectSeamless(const DisplayList& list) {
  FrameBuffer frame = Drawn(list);
  for (int y = 10; y < 22; y++) {
    for (int x = 10; x < 22; x++) EXPECT_EQ(frame.At(x, y), 0xff808080) << x << ", " << y;
  }
}

// Of any channel of any pixel.
int LargestDifference(const FrameBuffer& one, const FrameBuffer& other) {
  int largest = 0;
  for (size_t i = 0; i < one.pixels.size(); i++) {
    for (int shift = 0; shift < 32; shift += 8) {
      const auto channel = [&](const FrameBuffer& frame) {
        return static_cast<int>(frame.pixels[i] >> shift & 255);
      };
      largest = std::max(largest, std::abs(channel(one) - channel(other)));
    }
  }
  return largest;
}

TexturePtr Checkers(int size) {
  TexturePtr texture = Texture::Create(size, size);
  for (int i = 0; i < size * size; i++)
    texture->At(i % size, i / size) = (i + i / size) & 1 ? White : 0x80400000;
  texture->Changed();
  return texture;
}

}  // namespace

TEST(Rasterizer, BlendsColorsExactly) {
  DisplayList list;
  list.AddQuad({}, Box({0, 0, 8, 32}, {1, 0, 0, 1}));
  list.AddQuad({.opacity = 0.5f}, Box({0, 0, 32, 8}));
  list.AddQuad({.blend = Blend::Additive}, Box({0, 0, 4, 32}, {0, 1, 0, 1}));
  list.AddQuad({}, Box({16.5f, 16, 4, 4}));
  FrameBuffer frame = Drawn(list);
  EXPECT_EQ(frame.At(6, 20), 0xffff0000);
  EXPECT_EQ(frame.At(20, 4), 0xff808080);
  EXPECT_EQ(frame.At(6, 4), 0xffff8080);
  EXPECT_EQ(frame.At(2, 20), 0xffffff00);
  EXPECT_EQ(frame.At(16, 18), 0xff808080) << "half a pixel is covered";
  EXPECT_EQ(frame.At(17, 18), White);
  EXPECT_EQ(frame.At(21, 18), Black);
}

TEST(Rasterizer, ColorsBeyondTheirRangeAreFull) {
  DisplayList list;
  const Color bright{1.3f, 0, -0.2f, 1.2f};
  list.AddShape({.opacity = 1.2f}, {.rect = {0, 0, 32, 16}, .fill = Fill::Plain(bright)});
  list.AddShape(
      {.opacity = 1.2f},
      {.rect = {0, 16, 32, 16}, .radii = Corners::All(4), .fill = Fill::Horizontal(bright, bright)});
  FrameBuffer frame = Drawn(list);
  EXPECT_EQ(frame.At(16, 8), 0xffff0000);
  EXPECT_EQ(frame.At(16, 24), 0xffff0000);
}

TEST(Rasterizer, WhatFadesTogetherIsOnePicture) {
  FrameBuffer frame;
  frame.Resize(32, 32);
  Rasterizer rasterizer;
  const auto drawn = [&](float first, float second) {
    DisplayList list;
    list.AddQuad({}, Box({0, 0, 32, 32}, {0, 0, 1, 1}));
    list.AddQuad({.opacity = first}, Box({0, 0, 16, 32}, {1, 0, 0, 1}));
    list.AddQuad({.opacity = second}, Box({8, 0, 16, 32}, {0, 1, 0, 1}));
    rasterizer.Draw(list, frame);
    return std::array{frame.At(4, 4), frame.At(12, 4), frame.At(28, 4)};
  };
  EXPECT_EQ(drawn(0, 0), (std::array{0xff0000ffu, 0xff0000ffu, 0xff0000ffu}));
  EXPECT_EQ(drawn(0.5f, 0.5f), (std::array{0xff80007fu, 0xff00807fu, 0xff0000ffu}))
      << "the red isn't seen through";
  EXPECT_EQ(drawn(1, 1), (std::array{0xffff0000u, 0xff00ff00u, 0xff0000ffu}));
  EXPECT_EQ(drawn(1, 0.5f), (std::array{0xffff0000u, 0xff7f8000u, 0xff0000ffu})) << "one fades by itself";
}

TEST(Rasterizer, WhatIsNotSeenYetIsMadeReadyInSeveralFrames) {
  FrameBuffer frame;
  frame.Resize(1024, 1024);
  Rasterizer rasterizer;
  const auto tilesDrawn = [&](float opacity, const Color& below) {
    DisplayList list;
    list.AddQuad({}, Box({0, 0, 1024, 1024}, below));
    list.AddQuad({.opacity = opacity}, Box({0, 0, 1024, 1024}));
    const size_t count = rasterizer.Draw(list, frame).size();
    EXPECT_TRUE(std::ranges::all_of(frame.pixels, [&](uint32_t pixel) { return pixel == frame.pixels[0]; }));
    return count;
  };
  constexpr float unseen = 0.001f;
  EXPECT_EQ(tilesDrawn(unseen, {0, 0, 1, 1}), 256u) << "nothing was there before";
  tilesDrawn(0, {0, 0, 1, 1});
  EXPECT_LT(tilesDrawn(unseen, {0, 0, 1, 1}), 150u);
  EXPECT_EQ(tilesDrawn(unseen, {1, 0, 0, 1}), 256u) << "what lies below has changed";
  tilesDrawn(1, {1, 0, 0, 1});
  EXPECT_EQ(frame.pixels[0], White);
  EXPECT_LT(tilesDrawn(1 - unseen, {0, 1, 0, 1}), 150u) << "nor what is still hidden";
  tilesDrawn(0, {0, 1, 0, 1});
  EXPECT_EQ(frame.pixels[0], 0xff00ff00);
}

TEST(Rasterizer, TexturesKeepTheirPixelsAtTheirOwnSize) {
  DisplayList list;
  TexturePtr texture = Checkers(16);
  list.AddQuad({.transform = Matrix::Move({4.3f, 4.4f}), .texture = texture, .snap = true},
               Box({0, 0, 16, 16}));
  list.AddQuad({.transform = Matrix::Move({24, 24}), .texture = texture}, Box({0, 0, 1, 1}));
  FrameBuffer frame = Drawn(list);
  for (int x = 0; x < 16; x++) EXPECT_EQ(frame.At(4 + x, 4), x & 1 ? White : 0xff400000);
  // Drawn small it is the mean of all its pixels.
  EXPECT_NEAR(frame.At(24, 24) >> 16 & 255, (255 + 64) / 2, 2);
}

TEST(Rasterizer, ATinyPictureBesideLargeOnesDoesNotBlurThem) {
  DisplayList list;
  const Quad quads[] = {Box({24, 24, 0.1f, 0.1f}), Box({4, 4, 16, 16})};
  list.AddQuads({.texture = Checkers(16)}, quads);
  FrameBuffer frame = Drawn(list);
  for (int x = 1; x < 15; x++) EXPECT_EQ(frame.At(4 + x, 8), x & 1 ? White : 0xff400000);
}

TEST(Rasterizer, ClipsAndNestedMasksLimitWhatIsDrawn) {
  DisplayList list;
  list.PushClip({4, 4, 24, 24});
  list.PushClip({0, 0, 16, 32});
  list.AddQuad({}, Box({0, 0, 32, 32}));
  list.PopClip();
  list.PopClip();
  TexturePtr half = Texture::Create(2, 1);
  half->At(0, 0) = half->At(1, 0) = 0x80808080;
  half->Changed();
  list.PushMask({.rect = {20, 0, 12, 32}, .texture = half});
  list.PushMask({.rect = {20, 10, 12, 10}, .inverted = true});
  list.AddQuad({}, Box({0, 0, 32, 32}));
  list.PopMask();
  list.PopMask();
  FrameBuffer frame = Drawn(list);
  EXPECT_EQ(frame.At(3, 10), Black);
  EXPECT_EQ(frame.At(4, 4), White);
  EXPECT_EQ(frame.At(15, 27), White);
  EXPECT_EQ(frame.At(16, 10), Black);
  EXPECT_EQ(frame.At(25, 5), 0xff808080);
  EXPECT_EQ(frame.At(25, 15), Black) << "cut out by the inverted mask";
}

TEST(Rasterizer, AnOpeningCurtainDrawsOnlyItsEdge) {
  Rasterizer rasterizer;
  FrameBuffer frame;
  frame.Resize(64, 640);
  const auto tilesAt = [&](float bottom) {
    DisplayList list;
    list.PushClip({0, 0, 64, bottom});
    list.AddQuad({}, Box({0, 0, 64, 640}));
    list.PopClip();
    return rasterizer.Draw(list, frame).size();
  };
  tilesAt(300);
  EXPECT_EQ(tilesAt(310), 1);
  EXPECT_EQ(frame.At(8, 309), White);
  EXPECT_EQ(frame.At(8, 310), Black);
}

TEST(Rasterizer, PiecesOfATurnedPictureMeetWithoutSeams) {
  Matrix turned = Matrix::Move({16, 16}) * Matrix::Turn(0.4f);
  DisplayList slices;
  std::array<Quad, 2> halves{Box({-12, -12, 11.3f, 24}), Box({-0.7f, -12, 12.7f, 24})};
  halves[0].softEdges = Quad::All & ~Quad::Right;
  halves[1].softEdges = Quad::All & ~Quad::Left;
  slices.AddQuads({.transform = turned, .opacity = 0.5f}, halves);
  ExpectSeamless(slices);

  DisplayList fan;
  std::array<Vertex, 5> points{{{{1, 2}}, {{-14, -14}}, {{14, -14}}, {{14, 14}}, {{-14, 14}}}};
  std::array<uint32_t, 12> corners{0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 1};
  fan.AddMesh({.transform = turned, .opacity = 0.5f}, points, corners);
  ExpectSeamless(fan);

  // Edges that run through the middle of pixels, from various places.
  points[0].position = {};
  for (float across = 13; across < 19; ++across) {
    DisplayList diagonals;
    diagonals.AddMesh({.transform = Matrix::Move({across, 16}), .opacity = 0.5f}, points, corners);
    ExpectSeamless(diagonals);
  }
}

TEST(Rasterizer, PerspectivePutsCornersWhereTheyWereAsked) {
  Rect rect{0, 0, 10, 10};
  std::array<Vec2, 4> corners{{{2, 3}, {28, 8}, {26, 24}, {4, 30}}};
  Matrix matrix = Matrix::ToCorners(rect, corners);
  Vec2 corner = matrix * Vec2{10, 10}, back = matrix.Inverse() * corner;
  EXPECT_NEAR(corner.x, 26, 0.01);
  EXPECT_NEAR(corner.y, 24, 0.01);
  EXPECT_NEAR(back.x, 10, 0.01);
  DisplayList list;
  list.AddQuad({.transform = matrix}, Box(rect));
  FrameBuffer frame = Drawn(list);
  EXPECT_EQ(frame.At(4, 5), White);
  EXPECT_EQ(frame.At(25, 22), White);
  EXPECT_EQ(frame.At(27, 26), Black);
  EXPECT_EQ(frame.At(15, 3), Black);
}

TEST(Rasterizer, MaterialsReachBothEnds) {
  Material gone{.cutoff = 1}, whole{.cutoff = 0.0001f}, grey{.greyscale = 1}, hidden{.mask = 0.5f};
  DisplayList list;
  list.AddQuad({.material = &gone}, Box({0, 0, 8, 8}));
  list.AddQuad({.material = &whole}, Box({8, 0, 8, 8}));
  TexturePtr red = Texture::Create(1, 1);
  red->At(0, 0) = 0xffff0000;
  red->Changed();
  list.AddQuad({.texture = red, .material = &grey}, Box({16, 0, 8, 8}));
  list.AddQuad({.material = &hidden}, Box({0, 16, 32, 8}));
  FrameBuffer frame = Drawn(list);
  EXPECT_EQ(frame.At(4, 4), Black);
  EXPECT_EQ(frame.At(12, 4), White);
  uint32_t shade = frame.At(20, 4) & 255;
  EXPECT_EQ(frame.At(20, 4), 0xff000000 | shade * 0x010101);
  EXPECT_EQ(frame.At(12, 20), White);
  EXPECT_EQ(frame.At(20, 20), Black);
}

TEST(Rasterizer, RedrawsOnlyWhatChanged) {
  FrameBuffer frame;
  frame.Resize(256, 256);
  Rasterizer rasterizer;
  TexturePtr texture = Checkers(8);
  Rect moving{10, 10, 20, 20};
  auto draw = [&] {
    DisplayList list;
    list.AddQuad({.texture = texture}, Box({200, 200, 8, 8}));
    list.AddQuad({}, Box(moving));
    return rasterizer.Draw(list, frame).size();
  };
  EXPECT_EQ(draw(), 16u);
  EXPECT_EQ(draw(), 0u);
  moving.x = 100;
  EXPECT_EQ(draw(), 2u) << "where it was and where it is";
  texture->At(0, 0) = 0;
  texture->Changed();
  EXPECT_EQ(draw(), 1u);
}

// A card: opaque but for a clear window. What it hides costs nothing, what shows through the window is there.
TEST(Rasterizer, NothingIsPaintedUnderTheOpaquePartsOfAPicture) {
  TexturePtr card = Texture::Create(256, 512);
  for (int y = 0; y < 512; y++) {
    for (int x = 0; x < 256; x++) card->At(x, y) = y < 256 ? White : 0;
  }
  card->Changed();
  FrameBuffer frame;
  frame.Resize(256, 512);
  Rasterizer rasterizer;
  const auto draw = [&](Rect beneath, float turn) {
    DisplayList list;
    list.AddQuad({}, Box(beneath, {1, 0, 0, 1}));
    const Vec2 center{128, 256};
    list.AddQuad(
        {.transform = Matrix::Move(center) * Matrix::Turn(turn) * Matrix::Move(-center), .texture = card},
        Box({0, 0, 256, 512}));
    return rasterizer.Draw(list, frame).size();
  };
  for (const float turn : {0.0f, 0.05f}) {
    draw({70, 70, 40, 40}, turn);
    EXPECT_EQ(frame.At(100, 100), White);
    EXPECT_EQ(draw({80, 80, 40, 40}, turn), 0u) << "it moves where nobody sees it";
    EXPECT_GT(draw({80, 400, 40, 40}, turn), 0u);
    EXPECT_EQ(frame.At(100, 420), 0xffff0000);
  }
}

// Lists that change a little from frame to frame must look as if each frame were drawn from nothing.
TEST(Rasterizer, PartialRedrawEqualsFullRedraw) {
  std::mt19937 random(11);
  auto number = [&](float from, float to) {
    return from + (to - from) * static_cast<float>(random() % 1000) / 1000;
  };
  auto color = [&] {
    return Color{number(0, 1), number(0, 1), number(0, 1), random() % 2 ? 1 : number(0, 1)};
  };
  auto rect = [&] { return Rect{number(-20, 150), number(-20, 150), number(1, 120), number(1, 120)}; };
  TexturePtr texture = Checkers(40);
  using Step = std::function<void(DisplayList&)>;
  auto step = [&]() -> Step {
    Rect area = rect();
    Paint paint{.transform = random() % 2 ? Matrix{} : Matrix::Turn(number(-0.3f, 0.3f)),
                .texture = random() % 2 ? texture : nullptr,
                .opacity = number(0.3f, 1),
                .blend = random() % 5 ? Blend::Normal : Blend::Additive};
    Color first = color(), second = color();
    switch (random() % 5) {
      case 0:
        return [=](DisplayList& list) {
          list.AddShape(paint, {.rect = area,
                                .radii = Corners::All(9),
                                .fill = Fill::Vertical(first, second),
                                .shadowColor = Color::Black(),
                                .shadowRadius = 8});
        };
      case 1:
        return [=](DisplayList& list) { list.AddBackdrop(area, 9, second.WithAlpha(0.3f), Corners::All(5)); };
      case 2:
        return [=](DisplayList& list) {
          list.PushMask({.rect = area, .texture = paint.texture, .radii = Corners::All(20)});
          list.AddQuad({}, Box(area.Grown(10), first));
          list.PopMask();
        };
      default:
        return [=](DisplayList& list) { list.AddQuad(paint, Box(area, first)); };
    }
  };
  std::vector<Step> steps;
  for (int i = 0; i < 8; i++) steps.push_back(step());
  FrameBuffer frame;
  frame.Resize(200, 170);
  Rasterizer rasterizer;
  for (int round = 0; round < 120; round++) {
    steps[random() % steps.size()] = step();
    DisplayList list;
    for (const Step& draw : steps) draw(list);
    rasterizer.Draw(list, frame);
    // What rests above something that moves is mixed first, which rounds a little differently.
    ASSERT_LE(LargestDifference(frame, Drawn(list, 200, 170)), 2) << "in round " << round;
  }
}
