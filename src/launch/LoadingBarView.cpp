#include "launch/LoadingBarView.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<LoadingBarView> registered;
}

void LoadingBarView::Bind(Binder& bind) { bind("fill", fillPart)("label", label); }

void LoadingBarView::ShowFill(float fill) { fillPart->rect.SetAnchors({0, 0}, {fill, 1}); }

void LoadingBarView::ShowText(const std::string& text) { label->SetText(text); }
