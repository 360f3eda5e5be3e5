#include "battle/view/effects/CardAnimation.h"

#include "account/Customer.h"
#include "engine/ui/AnimatedProperty.h"
#include "engine/ui/Clips.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "ui/audio/Sounds.h"

namespace {
Registered<CardAnimation> registered;
const bool animated =
    (AnimatedProperty::Add<Graphic>(
         "shine", [](Graphic& graphic) { return graphic.material ? graphic.material->shine : 0; },
         [](Graphic& graphic, float place) { graphic.SetMaterial("_ShineDistance", place); }),
     true);
}  // namespace

void CardAnimation::Play(const std::string& layout, Object& layer) {
  const Customer* customer = Customer::Instance();
  if (customer && !customer->vfxEnabled) return;
  for (const auto& child : layer.Children())
    if (child->name == layout) child->Destroy();
  Templates::Create(layout, layer).name = layout;
}

void CardAnimation::Bind(Binder& bind) {
  ParticleHandler::Bind(bind);
  bind.Value("sound", sound);
}

void CardAnimation::Start() {
  if (!sound.empty()) Sounds::Play(sound, 0.7f);
  object().Get<Clips>()->ended.Add(this, [this](const std::string&) { object().Destroy(); });
}
