#pragma once
#include <string>
#include <vector>

#include "engine/core/Component.h"

class Image;

// A flip-book on one image.
//
//   <Image components="SpriteSwapAnimation" frames="Game/Splash/*" framesPerSecond="24"/>
class SpriteSwapAnimation : public Component {
 public:
  std::vector<std::string> sprites;
  float framesPerSecond = 30;
  Ref<Image> targetImage;
  bool willLoop = false;
  bool willPlayOnAwake = false;
  bool doubleUpFrames = false;  // each sprite stays for two frame times
  bool willDisableWhenFinished = false;
  int currentFrame = 0;

  void PlayAnimation();
  void ResetFrame();

  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  void NextFrame();
  void Show();
  int ticks = 0;
  Timer timer;
};
