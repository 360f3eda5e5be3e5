#include "ui/widgets/Badge.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<Badge> registered;
}

void Badge::Bind(Binder& bind) { bind("label", label); }

void Badge::Show(int count) {
  if (std::exchange(shown, count) == count) return;
  object().SetActive(count > 0);
  label->SetText(count > 99 ? "99+" : std::to_string(count));
  KillTweens(object());
  object().rect.SetScale(1);
  Punch(object(), Property::Scale, 0.35f, 0.5);
}
