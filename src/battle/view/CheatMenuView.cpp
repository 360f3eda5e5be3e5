#include "battle/view/CheatMenuView.h"

#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"

namespace {
Registered<CheatMenuView> registered;
}

void CheatMenuView::Bind(Binder& bind) { bind("buttons", row); }

void CheatMenuView::Offer(GameMaster& gameMaster) {
  menu.emplace(gameMaster);
  for (size_t i = 0; i < menu->Buttons().size(); i++)
    Templates::Create("Battle/CheatButton", *row).Get<Button>()->clicked.Add(this, [this, i] { Press(i); });
  ShowLabels();
}

void CheatMenuView::ShowLabels() {
  const auto buttons = menu->Buttons();
  for (size_t i = 0; i < buttons.size(); i++)
    row->Children()[i]->Child("label")->Get<Text>()->SetText(buttons[i].label);
}

void CheatMenuView::Press(size_t index) {
  menu->Buttons()[index].press();
  ShowLabels();
}
