#include "ui/overlay/ErrorView.h"

#include "app/Backend.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<ErrorView> registered;
}

void ErrorView::Bind(Binder& bind) { bind("messageLabel", messageLabel); }

void ErrorView::SetMessage(const std::string& message) { messageLabel->SetText(message); }
const std::string& ErrorView::Message() const { return messageLabel->GetText(); }

void ErrorView::Close() {
  Backend::Current().read[Message()] = world().clock.time;
  Popup::Close();
}
