/*
 * Replaces a text by one child object per visible letter, placed where the text's own layout has
 * it, and animates these children. Play builds the letters anew, starts their jumps one after
 * another and sets the timer for the waves. Wave uses the same letters again and passes over those
 * still moving.
 */
#include "ui/effects/JumpingLetters.h"

#include "engine/core/Sequence.h"
#include "engine/core/Tweens.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<JumpingLetters> registered;
}

void JumpingLetters::Bind(Binder& bind) {
  bind.Value("letterDelay", delayBetween).Value("jumpHeight", height).Value("playsAtOnce", playsAtOnce);
  bind.Value("waveEvery", waveEvery);
}

void JumpingLetters::Start() {
  if (playsAtOnce) Play();
}

void JumpingLetters::Play(const std::string& text) {
  // The text has to be set before Play, which takes the letters from its layout.
  object().Get<Text>()->SetText(text);
  Play();
}

// The text itself only says where the letters stand.
void JumpingLetters::MakeLetters() {
  for (const auto& letter : letters) {
    if (letter) letter->Destroy();
  }
  letters.clear();
  Text& whole = *object().Get<Text>();
  const TextLayout& layout = whole.Layout();
  for (size_t i = 0; i < layout.characters.size(); ++i) {
    // Blanks get no letter, so they also cost no delay between the jumps.
    if (layout.characters[i].blank) continue;
    const Rect place = whole.Caret(i);
    Object& letter = object().AddChild("letter");
    Text& text = letter.Add<Text>();
    TextStyle style = whole.Style();
    // A single letter must not be fitted to its own little box; it takes the size that the whole
    // text was laid out with.
    style.autoSize = false;
    style.size = layout.size;
    style.wrap = false;
    style.alignment = TextAlignment::Center;
    text.SetStyle(style);
    text.look = whole.look;
    text.color = whole.color.WithAlpha(1);
    text.takesTouches = false;
    text.SetText(FromCharacters(std::u32string(1, layout.characters[i].code)));
    letter.rect.SetSize({layout.characters[i].advance, place.height});
    // The letter is placed by its middle: a caret at x 100 and an advance of 20 put it at 110.
    letter.rect.SetLocalPosition({place.x + layout.characters[i].advance / 2, place.y + place.height / 2});
    letters.emplace_back(letter);
  }
  // Hides the text's own letters but keeps its content, which the next Play lays out again.
  whole.maxVisibleCharacters = 0;
}

void JumpingLetters::Play() {
  MakeLetters();
  double delay = 0;
  for (const auto& letter : letters) {
    const float ground = letter->rect.AnchoredPosition().y;
    // At scale 0 the letter is out of sight until its delay is over: with 0.045 between them, the
    // third starts after 0.09 seconds.
    letter->rect.SetScale(0);
    Sequence(letter)
        .Interval(delay)
        .Append(TweenTo(letter, Property::Scale, 1, 0.28).Ease(Easing::OutBack))
        .Join(TweenTo(letter, Property::AnchoredY, ground + height, 0.18).Ease(Easing::OutQuad))
        .Append(TweenTo(letter, Property::AnchoredY, ground, 0.4).Ease(Easing::OutBounce));
    delay += delayBetween;
  }
  // Done even if no new timer follows, so that waves from an earlier Play end when waveEvery has
  // been set to 0 since.
  waves.Cancel();
  if (waveEvery > 0) waves = Every(waveEvery, [this] { Wave(); });
}

void JumpingLetters::Wave() {
  double delay = 0;
  for (const auto& letter : letters) {
    if (!letter || IsTweening(*letter)) continue;  // one in the air would land beside its place
    // The letter is at rest here, so its present height is the ground to which it returns.
    const float ground = letter->rect.AnchoredPosition().y;
    Sequence(letter)
        .Interval(delay)
        .Append(TweenTo(letter, Property::AnchoredY, ground + height * 0.35f, 0.14).Ease(Easing::OutQuad))
        .Append(TweenTo(letter, Property::AnchoredY, ground, 0.16).Ease(Easing::InQuad));
    delay += delayBetween;
  }
}
