#pragma once
#include "engine/core/Event.h"
#include "engine/core/Sequence.h"

class Localised;
class Particles;
class StarBurst;
class TarvoRawImage;
class Text;

// The pack itself: it drops in and trembles until the player tears it open, then sinks to the lower edge,
// from where its cards come.
class PackAnimController : public Component {
 public:
  Event<> packMovedDown;  // the first card may come
  // A plain pack when there is no picture.
  void SetPicture(const std::string& key, const std::string& name);
  void SetLight(const Color& colour);             // what shines out of it
  void Appear(const std::optional<Rect>& place);  // where it comes from; without one from above
  void StartPackAnimation();
  bool HasLanded() const { return landed; }
  void OfferToOpen();  // when its cards are ready
  void TearOpenPack();
  void Nudge();  // another card leaves it

  void Bind(Binder& bind) override;

 private:
  Ref<Object> pack, packTop, startButton, flash;
  Ref<Localised> tapToOpenHint;
  Ref<Text> packNameLabel;
  Ref<TarvoRawImage> packPicture, packTopPicture;
  Ref<StarBurst> packLight, promise;
  Ref<Particles> backing;
  Tween trembling;
  bool landed = false;

  void PauseBeforeOpen();
};
