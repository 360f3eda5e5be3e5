#include "battle/view/taunts/TauntBubble.h"

#include "engine/core/Sequence.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/images/ImageManager.h"

namespace {
Registered<TauntBubble> registered;
}

void TauntBubble::Bind(Binder& bind) { bind("tauntLabel", tauntLabel)("tauntImage", tauntImage); }

void TauntBubble::SetupTauntBubble(const TQNonCon& taunt) {
  tauntLabel->object().SetActive(!IsPicture(taunt));
  tauntImage->object().SetActive(IsPicture(taunt));
  if (IsPicture(taunt)) {
    ImageManager::LoadImageForKey(taunt.filekey + "_r", tauntImage);
  } else {
    tauntLabel->SetText(taunt.tauntText);
  }
}

void TauntBubble::Say(const std::string& text) {
  TQNonCon words;
  words.tauntType = "text";
  words.tauntText = text;
  Say(words);
}

void TauntBubble::Say(const TQNonCon& taunt) {
  SetupTauntBubble(taunt);
  Appear();
}

void TauntBubble::Appear() {
  auto& group = object().GetOrAdd<CanvasGroup>();
  KillTweens(object());
  object().SetActive(true);
  object().rect.SetScale(0);
  group.opacity = 1;
  Sequence(this)
      .Append(TweenTo(object(), Property::Scale, 1, 0.3).Ease(Easing::OutBack))
      .Interval(4)
      .Append(TweenTo(group, Property::Opacity, 0, 1))
      .Call([this] { object().SetActive(false); });
}
