#include "ui/effects/SpriteSwapAnimation.h"

#include "engine/core/Binder.h"
#include "engine/ui/Assets.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"

namespace {

Registered<SpriteSwapAnimation> registered;

// A path that ends in "*" stands for all that begin so.
std::vector<std::string> Frames(const std::vector<std::string>& paths) {
  std::vector<std::string> frames;
  for (const std::string& path : paths) {
    if (!path.ends_with('*')) {
      frames.push_back(path);
      continue;
    }
    const std::string start = path.substr(0, path.size() - 1);
    for (const std::string& name : Assets::List("sprites")) {
      if (name.starts_with(start)) frames.push_back(name);
    }
  }
  return frames;
}

}  // namespace

void SpriteSwapAnimation::Bind(Binder& bind) {
  std::vector<std::string> frames;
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
