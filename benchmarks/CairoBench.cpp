/*
 * Draws the wall of cards with cairo, as a yardstick for the rasteriser that draws the same wall.
 * One CairoScreen lives through a benchmark and holds the font, the target surface and a surface
 * for each picture. A pass goes through Begin, which paints the sky and sets the font, then the
 * cards, then End. Since nothing is kept from the pass before, both benchmarks paint the full
 * screen every time.
 */
#include <benchmark/benchmark.h>
#include <cairo/cairo-ft.h>

#include <numbers>

#include "benchmarks/CardWall.h"

namespace {

// What the rasteriser's benchmarks draw, by cairo.
class CairoScreen {
 public:
  CairoScreen() {
    FT_Init_FreeType(&library);
    FT_New_Face(library, CardWall::Font().c_str(), 0, &file);
    face = cairo_ft_font_face_create_for_ft_face(file, 0);
    surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, CardWall::width, CardWall::height);
    for (const TexturePtr& picture : wall.pictures) {
      // These surfaces use the textures' own pixels without copying them, so the wall must outlive
      // them and its textures must not be resized. The format wants colours multiplied by their
      // opacity, which changes nothing here since the wall's pixels are opaque.
      pictures.push_back(cairo_image_surface_create_for_data(
          reinterpret_cast<unsigned char*>(picture->Pixels()), CAIRO_FORMAT_ARGB32, picture->Width(),
          picture->Height(), picture->Width() * 4));
    }
  }
  ~CairoScreen() {
    for (cairo_surface_t* picture : pictures) cairo_surface_destroy(picture);
    cairo_surface_destroy(surface);
    cairo_font_face_destroy(face);
    FT_Done_Face(file);
    FT_Done_FreeType(library);
  }

  void Draw(Vec2 offset) {
    cairo_t* cairo = Begin();
    for (int i = 0; i < CardWall::count; i++) DrawCard(cairo, i, CardWall::PlaceOf(i) + offset);
    End(cairo);
  }

  void DrawTurning(float radians) {
    cairo_t* cairo = Begin();
    cairo_save(cairo);
    // The picture's rectangle is centred on the origin, so moving the origin to the middle of the
    // screen first makes it turn about its own centre. The restore below keeps the turn away from
    // the cards.
    cairo_translate(cairo, CardWall::width / 2, CardWall::height / 2);
    cairo_rotate(cairo, radians);
    PlacePicture(cairo, 0, CardWall::turning);
    cairo_paint_with_alpha(cairo, CardWall::turningOpacity);
    cairo_restore(cairo);
    for (int i = 0; i < CardWall::count; i++)
      if (CardWall::LiesOnIt(i)) DrawCard(cairo, i, CardWall::PlaceOf(i));
    End(cairo);
  }

 private:
  cairo_t* Begin() {
    cairo_t* cairo = cairo_create(surface);
    cairo_rectangle(cairo, 0, 0, CardWall::width, CardWall::height);
    FillDown(cairo, CardWall::sky, 0, CardWall::height);
    cairo_set_font_face(cairo, face);
    cairo_set_font_size(cairo, CardWall::textSize);
    return cairo;
  }
  void End(cairo_t* cairo) {
    cairo_destroy(cairo);
    // Finishes any drawing still pending, so that it falls within the pass being timed.
    cairo_surface_flush(surface);
  }
  void DrawCard(cairo_t* cairo, int index, Vec2 place) {
    cairo_save(cairo);
    cairo_translate(cairo, place.x, place.y);
    DrawFrame(cairo);
    DrawPicture(cairo, index);
    cairo_set_source_rgb(cairo, 1, 1, 1);
    cairo_move_to(cairo, CardWall::textStart.x, CardWall::textStart.y);
    cairo_show_text(cairo, CardWall::text);
    cairo_restore(cairo);
  }
  static void FillDown(cairo_t* cairo, const Color (&colors)[2], double top, double bottom) {
    cairo_pattern_t* pattern = cairo_pattern_create_linear(0, top, 0, bottom);
    for (int i = 0; i < 2; i++) {
      // The index serves as the offset: 0 is the top end of the gradient and 1 the bottom end.
      cairo_pattern_add_color_stop_rgb(pattern, i, colors[i].r, colors[i].g, colors[i].b);
    }
    cairo_set_source(cairo, pattern);
    // Keeps the path, which DrawFrame still needs for its border.
    cairo_fill_preserve(cairo);
    // The context holds its own reference to the pattern, so this gives up just the one from
    // creation.
    cairo_pattern_destroy(pattern);
  }
  static void DrawFrame(cairo_t* cairo) {
    // A stroke lies half on either side of its path. Drawing in by 1.5, with a radius of 12.5
    // instead of 14, puts the outer edge of the border exactly on the frame.
    constexpr double inset = CardWall::border / 2, radius = CardWall::radius - inset;
    const Rect rect = CardWall::frame.Grown(-inset);
    // Save and restore leave the path alone, so the sky's rectangle or the last text position
    // would otherwise become part of this frame.
    cairo_new_path(cairo);
    // Angles grow clockwise as y points down: the corners come bottom right, bottom left, top
    // left, top right. Each arc is joined to the one before by a straight line, which makes the
    // sides.
    for (int corner = 0; corner < 4; corner++) {
      const double x = corner == 0 || corner == 3 ? rect.Right() - radius : rect.x + radius;
      const double y = corner < 2 ? rect.Bottom() - radius : rect.y + radius;
      cairo_arc(cairo, x, y, radius, corner * std::numbers::pi / 2, (corner + 1) * std::numbers::pi / 2);
    }
    cairo_close_path(cairo);
    FillDown(cairo, CardWall::back, rect.y, rect.Bottom());
    cairo_set_source_rgb(cairo, CardWall::gold.r, CardWall::gold.g, CardWall::gold.b);
    cairo_set_line_width(cairo, CardWall::border);
    cairo_stroke(cairo);
  }
  void DrawPicture(cairo_t* cairo, int index) const {
    cairo_save(cairo);
    PlacePicture(cairo, index, CardWall::picture);
    // Paint has no bounds of its own, but a surface is transparent beyond its edges, so nothing
    // outside the picture's rectangle changes.
    cairo_paint(cairo);
    cairo_restore(cairo);
  }
  // Leaves the context moved and scaled, so callers wrap it in save and restore. A picture of 300
  // by 420 on a card is scaled by 0.67 across and 0.41 down.
  void PlacePicture(cairo_t* cairo, int index, const Rect& rect) const {
    const Texture& picture = *wall.pictures[index];
    cairo_translate(cairo, rect.x, rect.y);
    cairo_scale(cairo, rect.width / picture.Width(), rect.height / picture.Height());
    cairo_set_source_surface(cairo, pictures[index], 0, 0);
    // The filter belongs to the pattern made by the line above and has to be set anew for each
    // picture.
    cairo_pattern_set_filter(cairo_get_source(cairo), CAIRO_FILTER_BILINEAR);
  }

  CardWall wall;
  FT_Library library = nullptr;
  FT_Face file = nullptr;
  cairo_font_face_t* face;
  cairo_surface_t* surface;
  std::vector<cairo_surface_t*> pictures;
};

void FullRedrawByCairo(benchmark::State& state) {
  CairoScreen screen;
  float shift = 0;
  for (auto _ : state) {
    // Runs through ten offsets, 0.37 to 3.33 and then 0, nearly all between pixels.
    shift = shift > 3 ? 0 : shift + 0.37f;
    screen.Draw({shift, shift});
  }
}
BENCHMARK(FullRedrawByCairo)->Unit(benchmark::kMillisecond);

void PictureTurnsBeneathByCairo(benchmark::State& state) {
  CairoScreen screen;
  float turn = 0;
  for (auto _ : state) screen.DrawTurning(turn += CardWall::turn);
}
BENCHMARK(PictureTurnsBeneathByCairo)->Unit(benchmark::kMillisecond);

}  // namespace
