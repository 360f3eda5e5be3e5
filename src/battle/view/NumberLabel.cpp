#include "battle/view/NumberLabel.h"

#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<NumberLabel> registered;
}

void NumberLabel::Bind(Binder& bind) {
  text = object().Get<Text>();
  bind.Value("sign", sign).Value("unsigned", isUnsigned);
}

void NumberLabel::CountTo(int value, double seconds) {
  if (value == target) return;
  target = value;
  counting.Kill();
  counting = TweenValue(this, shown, static_cast<float>(value), seconds, [this](float step) { Show(step); });
}

void NumberLabel::Show(float value) {
  shown = value;
  const int whole = static_cast<int>(std::lround(isUnsigned ? std::abs(value) : value));
  std::string number = fmt::format("{}{}", sign && whole > 0 ? "+" : "", whole);
  if (!suffix.empty()) number += "<size=60%>" + suffix + "</size>";
  text->SetText(std::move(number));
  stepped(value);
}
