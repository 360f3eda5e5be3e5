#include "engine/ui/TweenPlayer.h"

#include "engine/core/Binder.h"

TweenPlayer::TweenPlayer(const TweenPlayer& other)
    : Component(other),
      property(other.property),
      from(other.from),
      to(other.to),
      duration(other.duration),
      delay(other.delay),
      easing(other.easing),
      loops(other.loops),
      loop(other.loop),
      relative(other.relative),
      autoplay(other.autoplay),
      autoKill(other.autoKill) {}

void TweenPlayer::Read(const Markup& markup) {
  const std::string* name = markup.Find("property");
  if (!name) markup.Fail("a TweenPlayer needs property=\"...\"");
  try {
    property = &AnimatedProperty::Named(*name);
    for (const auto& [attribute, value] : markup.attributes) {
      const char* key = attribute.c_str();
      if (attribute == "from") {
        from = property->Parse(value);
      } else if (attribute == "to") {
        to = property->Parse(value);
      } else if (attribute == "duration") {
        Binder::Parse(key, value, duration);
      } else if (attribute == "delay") {
        Binder::Parse(key, value, delay);
      } else if (attribute == "loops") {
        Binder::Parse(key, value, loops);
      } else if (attribute == "relative") {
        Binder::Parse(key, value, relative);
      } else if (attribute == "autoplay") {
        Binder::Parse(key, value, autoplay);
      } else if (attribute == "autoKill") {
        Binder::Parse(key, value, autoKill);
      } else if (attribute == "easing") {
        easing = Easing::Named(value);
      } else if (attribute == "loop") {
        loop = static_cast<Loop>(Binder::Choose(key, value, {"restart", "thereAndBack", "addUp"}));
      } else if (attribute != "property") {
        throw std::runtime_error("a TweenPlayer has no attribute '" + attribute + "'");
      }
    }
  } catch (const std::exception& error) {
    markup.Fail(error.what());
  }
}

void TweenPlayer::OnEnable() {
  if (autoplay) Restart();
}

void TweenPlayer::Play() {
  if (tween.Alive() || (hasEnded && !autoKill)) {
    tween.Play();
  } else {
    Restart();
  }
}

void TweenPlayer::Restart() {
  if (!property) return;
  tween.Kill();
  hasEnded = false;
  if (from) property->set(object(), *from);
  // A turn from -6 reads as 354 on the object, and would go round the long way.
  tween = TweenTo(
      this, [this] { return from ? *from : property->get(object()); },
      [this](const AnimatedValue& value) { property->set(object(), value); }, to, duration);
  tween.Ease(easing).Delay(delay).Loops(loops, loop).OnComplete([this] {
    hasEnded = true;
    completed();
  });
  if (relative) tween.Relative();
}

void TweenPlayer::PlayBackwards() { tween.Ease(easing).PlayBackwards(); }
