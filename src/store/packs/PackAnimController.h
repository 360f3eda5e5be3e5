#pragma once
#include "engine/core/Event.h"
#include "engine/core/Sequence.h"

class Particles;
class StarBurst;
class TarvoRawImage;

// The pack itself: it drops in and trembles until the player tears it open, then sinks to the lower edge,
// from where its cards come.
class PackAnimController : public Component {
 public:
  Event<> packMovedDown;                    // the first card may come
  void SetPicture(const std::string& key);  // a plain pack when there is none
  bool HasPicture() const { return hasPicture; }
  void StartPackAnimation();
  void TearOpenPack();
  void Nudge();  // another card leaves it

  void Bind(Binder& bind) override;

 private:
  Ref<Object> pack, packTop, startButton, tapToOpenHint;
  Ref<TarvoRawImage> packPicture, packTopPicture;
  Ref<StarBurst> packLight;
  Ref<Particles> backing;
  Tween trembling;
  bool hasPicture = false;

  void PauseBeforeOpen();
};
