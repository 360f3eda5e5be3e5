#include "battle/view/taunts/TauntBubble.h"

#include "engine/core/Sequence.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/images/ImageManager.h"

namespace {
Registered<TauntBubble> registered;
}

void TauntBubble::Bind(Binder& bind) { bind("tauntLabel", tauntLabel)("tauntImage", tauntImage); }

std::string TauntBubble::InLines(std::string words) {
  constexpr size_t longest = 20;
  if (ToCharacters(words).size() <= longest || words.find('\n') != std::string::npos) return words;
  size_t blank = std::string::npos;
  for (int i = 0; i < 3; i++)
    if ((blank = words.find(' ', blank + 1)) == std::string::npos) return words;
  words[blank] = '\n';
  return words;
}

void TauntBubble::SetupTauntBubble(const TQNonCon& taunt, bool isInDropDownView) {
  const bool isPicture = IsPicture(taunt);
  tauntLabel->object().SetActive(!isPicture);
  tauntImage->object().SetActive(isPicture);
  const std::string words =
      !isInDropDownView && !world().IsWideScreen() ? InLines(taunt.tauntText) : taunt.tauntText;
  if (isPicture) {
    ImageManager::LoadImageForKey(taunt.filekey + "_r", tauntImage);
  } else {
    tauntLabel->SetText(words);
  }
  if (isInDropDownView) return;
  constexpr Vec2 picture{200, 200};
  object().rect.SetSize(isPicture ? picture : SizeFor(words));
}

// As wide as the words need; so the tail, which sits at a part of the width, moves with their length.
Vec2 TauntBubble::SizeFor(const std::string& words) const {
  constexpr float narrowest = 180, widest = 420, margins = 56;
  return {std::clamp(tauntLabel->PreferredWidth() + margins, narrowest, widest),
          words.find('\n') == std::string::npos ? 100.0f : 130.0f};
}

void TauntBubble::Say(const std::string& text) {
  TQNonCon words;
  words.tauntType = "text";
  words.tauntText = text;
  Say(words);
}

void TauntBubble::Say(const TQNonCon& taunt, bool stays) {
  SetupTauntBubble(taunt, false);
  Appear(stays);
}

void TauntBubble::Appear(bool stays) {
  auto& group = object().GetOrAdd<CanvasGroup>();
  saying.Kill();
  object().SetActive(true);
  object().rect.SetScale(0);
  group.opacity = 1;
  Sequence steps(this);
  steps.Append(TweenTo(object(), Property::Scale, 1, 0.3).Ease(Easing::OutBack));
  if (!stays)
    steps.Interval(readingTime).Append(TweenTo(group, Property::Opacity, 0, 1)).Call([this] {
      object().SetActive(false);
    });
  saying = steps;
}
