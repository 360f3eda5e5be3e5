#pragma once
#include "engine/core/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Particles.h"
#include "engine/ui/ThemeColour.h"

// A short sign of what happens to a card or a counter: a ring, a picture, sparks. It is gone by itself, or
// with what it lies on. Its looks are entries of a table: a new effect is a new entry.
class BattleEffect : public Component {
 public:
  struct Look {
    const char* name;
    const char* icon;
    ThemeColour colour;
    float ringFrom, ringTo;  // its size: growing rings give, shrinking ones take
    int sparks;
    float direction;  // of the sparks, in degrees
    float gravity;    // pulls them up or down
    float jolt;       // how strongly it is felt
  };
  static std::span<const Look> Looks();

  // Nothing happens when the same cause shows the same there already; another cause takes its place. Without
  // visual effects there is none. `shaken`, which rests in the middle of its parent, feels it.
  static void Play(std::string_view name, Object& on, const void* cause = nullptr, Object* shaken = nullptr);

  void Bind(Binder& bind) override;

 private:
  Ref<Panel> ring;
  Ref<Image> icon;
  Ref<Particles> sparks;
  const void* cause = nullptr;

  void Show(const Look& look);
};
