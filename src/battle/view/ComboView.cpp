#include "battle/view/ComboView.h"

#include "battle/view/BattlePace.h"
#include "engine/core/Tweens.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/images/ImageManager.h"

namespace {
Registered<ComboView> registered;

struct Entrance {
  Vec2 from, to;  // parts of the screen
  float turn, scale;
  Easing easing;
};
const Entrance entrances[] = {
    {{-1, 0}, {1, 0}, -6, 1, Easing::OutBack},        // shoots past
    {{0, 0.4f}, {0, 0.4f}, 0, 1, Easing::OutBounce},  // drops in
    {{0, 0}, {0, 0}, 180, 0.1f, Easing::OutBack},     // whirls up
};
}  // namespace

void ComboView::Bind(Binder& bind) {
  group = object().GetOrAdd<CanvasGroup>();
  bind("comboImage", comboImage)("comboTextImage", comboTextImage)("caption", caption);
  bind("opponentsCaption", opponentsCaption)("comboName", comboName);
}

void ComboView::Load(const std::string& key, TarvoRawImage& picture) {
  picture.object().SetActive(!key.empty());
  ImageManager::LoadImageForKey(key + "_r", &picture);
}

Routine ComboView::Play(bool isPlayer, ComboTrigger combo, std::string name) {
  Load(combo.img, *comboImage);
  Load(combo.nameImg, *comboTextImage);
  comboName->SetText(name);
  caption->SetActive(isPlayer);
  opponentsCaption->SetActive(!isPlayer);
  const float height = isPlayer ? 0.35f : 0.6f;
  object().rect.SetAnchors({0, height}, {1, height});
  object().SetActive(true);

  const Entrance& entrance = entrances[Random().Index(std::size(entrances))];
  const Vec2 screen = object().Parent()->rect.Size();
  const auto place = [&](Vec2 part) { return Vec2{part.x * screen.x, part.y * screen.y}; };
  object().rect.SetAnchoredPosition(place(entrance.from));
  object().rect.SetAngle(entrance.turn);
  object().rect.SetScale(entrance.scale);
  group->opacity = 0;
  TweenTo(group, Property::Opacity, 1, BattlePace::bannerFlight);
  TweenTo(object(), Property::AnchoredPosition, Vec2{}, BattlePace::bannerFlight).Ease(entrance.easing);
  TweenTo(object(), Property::RotationLongWay, -entrance.turn, BattlePace::bannerFlight).Relative();
  TweenTo(object(), Property::Scale, 1, BattlePace::bannerFlight).Ease(entrance.easing);
  Punch(*comboImage, Property::Scale, 0.2f, 0.6, 3, 0.4f).Delay(BattlePace::bannerFlight);
  co_await Seconds(BattlePace::bannerFlight + BattlePace::combo);
  TweenTo(group, Property::Opacity, 0, BattlePace::bannerFlight);
  TweenTo(object(), Property::AnchoredPosition, place(entrance.to), BattlePace::bannerFlight)
      .Ease(Easing::InQuad);
  co_await Seconds(BattlePace::bannerFlight);
  object().SetActive(false);
}
