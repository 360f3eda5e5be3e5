#include "ui/HelpCell.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui/HelpPopupController.h"

namespace {
Registered<HelpCell> registered;
}

void HelpCell::Bind(Binder& bind) { bind("cellImage", cellImage)("helpText", helpText); }

void HelpCell::SetData(const HelpInfo& info, const std::string& folder, int number) {
  helpText->SetText(info.Text());
  (void)folder;
  (void)number;
}
