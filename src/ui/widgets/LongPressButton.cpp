#include "ui/widgets/LongPressButton.h"

#include "engine/ui/ComponentTypes.h"

namespace {
Registered<LongPressButton> button;
Registered<LongPressEventTrigger> trigger;
}  // namespace
