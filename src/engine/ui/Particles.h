#pragma once
#include <string>

#include "engine/data/Random.h"
#include "engine/ui/Graphic.h"

// Sparks, snow, confetti: small pictures that fly out of the object's rectangle.
class Particles : public Graphic {
 public:
  struct Range {
    float least = 0, most = 0;
  };

  float rate = 20;        // a second
  int burst = 0;          // at once, with each Play
  float duration = 0;     // of one play; 0 goes on until Stop
  Range life{1, 1};       // seconds
  Range speed{200, 300};  // units a second
  Range size{20, 20};
  float direction = 90;                       // degrees, counter-clockwise from the right
  float spread = 360;                         // degrees around that
  Vec2 gravity;                               // units a second, each second
  std::vector<float> sizes{1};                // over a particle's life, times its size
  std::vector<Color> colors{Color::White()};  // over its life, times the start colour
  Color startColor = Color::White();
  bool glows = false;  // adds its light to what lies behind
  bool playsAtOnce = true;

  Particles() { takesTouches = false; }
  void SetSprite(const std::string& path) { spriteName = path; }  // without one: soft dots
  void Play();
  void Stop();   // those in the air fly on
  void Clear();  // all gone at once
  bool Playing() const { return playing; }
  size_t Count() const { return particles.size(); }
  void SetSorting(int order, const std::string& layer = "");

  void OnEnable() override;
  void OnDisable() override;
  void Update() override;
  void Draw(DrawContext& context) override;
  Rect DrawnArea() const override;
  void Bind(Binder& bind) override;

 private:
  struct Particle {
    Vec2 place, speed;  // y up, from the pivot
    float age, life, size;
    Color color;
  };
  void Emit();
  TexturePtr Picture(const DrawContext& context) const;

  std::string spriteName;
  std::vector<Particle> particles;
  Random random;
  bool playing = false;
  float played = 0, owed = 0;  // seconds of this play; particles due but not whole yet
};
