/*
 * Pops up a bubble with a text, reveals its letters under a fading colour and shrinks it away
 * again. Say starts the sweep, if the label has one, and the timer that leads to Hide. Both share
 * the size tween and the timer, so the later call wins.
 */
#include "ui/effects/SpeechBubble.h"

#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<SpeechBubble> bubble;
Registered<SpeechBubbleColorSweep> colourSweep;
}  // namespace

void SpeechBubbleColorSweep::Bind(Binder& bind) {
  label = object().GetInChildren<Text>();
  bind.Value("letterSeconds", secondsPerLetter).Value("sweepColor", sweepColour);
}

void SpeechBubbleColorSweep::StartColorSweep() {
  if (!label) return;
  sweep.Kill();
  // Taken once: a sweep cut short leaves a mixed colour on the label, which must not become its
  // own.
  if (!ownColour) ownColour = label->color;
  const int letters = label->CharacterCount();
  label->maxVisibleCharacters = 0;
  sweep = TweenValue(this, 0.0f, 1.0f, secondsPerLetter * letters + 0.25, [this, letters](float part) {
    // The factor 1.2 shows the last letter before the colour has settled. For 20 letters the sweep
    // takes 0.75 seconds; halfway, 12 are visible.
    label->maxVisibleCharacters =
        std::min(letters, static_cast<int>(part * 1.2f * static_cast<float>(letters)));
    label->color = Mix(sweepColour, *ownColour, part * part);
  });
  sweep.Ease(Easing::Linear).OnComplete([this] { label->maxVisibleCharacters = -1; });
}

void SpeechBubble::Bind(Binder& bind) { bind("label", label); }

void SpeechBubble::Say(const std::string& text, double seconds) {
  object().SetActive(true);
  label->SetText(text);
  sweep = label->object().Get<SpeechBubbleColorSweep>();
  // Started after SetText, because it counts the letters of the new text.
  if (sweep) sweep->StartColorSweep();
  // If the bubble was just shrinking, this also drops the step that would switch it off at the
  // end.
  size.Kill();
  object().rect.SetScale(0);
  size = TweenTo(this, Property::Scale, 1, 0.35).Ease(Easing::OutBack);
  // The time of an earlier Say must not hide the new text. The new time counts from now, reveal
  // included.
  end.Cancel();
  if (seconds > 0) end = After(seconds, [this] { Hide(); });
}

void SpeechBubble::Hide() {
  end.Cancel();
  size.Kill();
  size = TweenTo(this, Property::Scale, 0, 0.2).Ease(Easing::InBack);
  size.OnComplete([this] { object().SetActive(false); });
}
