#include "app/LoadingBar.h"

void LoadingBar::UpdateLoadingBar(float fraction, const std::string& newText, bool delay) {
  filling.Kill();
  filling = TweenValue(this, fill, fraction, 0.35, [this](float shown) {
    fill = shown;
    ShowFill(shown);
  });
  nextText.Cancel();
  if (newText.empty()) return;
  if (delay) {
    nextText = After(textDelay, [this, newText] { ShowText(newText); });
  } else {
    ShowText(newText);
  }
}
