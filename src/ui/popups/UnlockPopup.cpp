#include "ui/popups/UnlockPopup.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Text.h"

void UnlockPopup::Bind(Binder& bind) {
  bind("progressBar", progressBar)("progressBarLabel", progressBarLabel)("countLabel", countLabel);
  bind.Action("PlayPressed", [this](Object&) {
    Close();
    GoThere();
  });
}

void UnlockPopup::Tell(const std::string& reason, const std::string& count, float part, double seconds) {
  progressBarLabel->SetText(reason);
  countLabel->SetText(count);
  countLabel->object().Parent()->SetActive(!count.empty());
  progressBar->SetActive(part > 0);
  TweenValue(this, 0.f, std::min(part, 1.f), seconds, [bar = progressBar](float fill) {
    bar->rect.SetAnchors({0, 0}, {fill, 1});
  });
}
