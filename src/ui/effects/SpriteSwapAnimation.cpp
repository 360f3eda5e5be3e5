#include "ui/effects/SpriteSwapAnimation.h"

#include <sstream>

#include "engine/core/Binder.h"
#include "engine/ui/Assets.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"

namespace {

Registered<SpriteSwapAnimation> registered;

// Paths with commas between them; one that ends in "*" stands for all that begin so.
std::vector<std::string> Frames(const std::string& text) {
  std::vector<std::string> frames;
  std::istringstream parts(text);
  for (std::string part; std::getline(parts >> std::ws, part, ',');) {
    if (!part.ends_with('*')) {
      frames.push_back(part);
      continue;
    }
    part.pop_back();
    for (const std::string& name : Assets::List("sprites")) {
      if (name.starts_with(part)) frames.push_back(name);
    }
  }
  return frames;
}

}  // namespace

void SpriteSwapAnimation::Bind(Binder& bind) {
  std::string frames;
  bind.Value("frames", frames).Value("framesPerSecond", framesPerSecond).Value("loop", willLoop);
  bind.Value("playsAtOnce", willPlayOnAwake).Value("doubleFrames", doubleUpFrames);
  bind.Value("hidesAtEnd", willDisableWhenFinished);
  if (!frames.empty()) sprites = Frames(frames);
  targetImage = object().Get<Image>();
}

void SpriteSwapAnimation::Awake() {
  if (willPlayOnAwake) PlayAnimation();
}

void SpriteSwapAnimation::PlayAnimation() {
  timer.Cancel();
  ResetFrame();
  if (sprites.empty() || !targetImage || framesPerSecond <= 0) return;
  targetImage->color.a = 1;
  ticks = 0;
  timer = Every(1 / framesPerSecond, [this] { NextFrame(); });
}

void SpriteSwapAnimation::ResetFrame() {
  currentFrame = 0;
  Show();
}

void SpriteSwapAnimation::NextFrame() {
  if (doubleUpFrames && ++ticks % 2) return;
  if (currentFrame + 1 < static_cast<int>(sprites.size())) {
    ++currentFrame;
    return Show();
  }
  if (willLoop) return ResetFrame();
  timer.Cancel();
  if (willDisableWhenFinished) object().SetActive(false);
}

void SpriteSwapAnimation::Show() {
  if (targetImage && !sprites.empty()) targetImage->SetSprite(sprites[currentFrame]);
}
