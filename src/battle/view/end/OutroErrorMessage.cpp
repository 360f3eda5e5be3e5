#include "battle/view/end/OutroErrorMessage.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<OutroErrorMessage> registered;
}

void OutroErrorMessage::Bind(Binder& bind) { bind("messageText", messageText); }
