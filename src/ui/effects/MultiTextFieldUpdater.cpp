/*
 * Writes one text to the labels gathered in Bind and remembers the last one written, whose text
 * GetActiveText returns, or an empty one if none was.
 */
#include "ui/effects/MultiTextFieldUpdater.h"

#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<MultiTextFieldUpdater> registered;
}

void MultiTextFieldUpdater::Bind(Binder& bind) {
  bind.Value("onlyActive", onlyActive);
  labels.clear();
  last = nullptr;
  for (Text* label : object().GetAllInChildren<Text>()) labels.emplace_back(label);
}

void MultiTextFieldUpdater::SetText(const std::string& text) {
  for (const auto& label : labels) {
    // With onlyActive, a hidden label keeps its old text and does not catch up when it is shown
    // later.
    if (!label || (onlyActive && !label->object().ActiveInHierarchy())) continue;
    label->SetText(text);
    last = label;
  }
}

std::string MultiTextFieldUpdater::GetActiveText() const { return last ? last->GetText() : ""; }
