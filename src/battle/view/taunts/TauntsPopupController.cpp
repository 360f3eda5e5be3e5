#include "battle/view/taunts/TauntsPopupController.h"

#include "account/Customer.h"
#include "cards/db/DatabaseManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"

namespace {
Registered<TauntsPopupController> registered;
}

void TauntsPopupController::Bind(Binder& bind) {
  bind("imageTaunts", imageTauntsPanel)("textTaunts", textTauntsPanel);
  bind.Action("CloseTaunts", &TauntsPopupController::CloseButtonPressed);
}

void TauntsPopupController::LoadTauntsPopup() {
  object().SetActive(true);
  imageTauntsPanel->DestroyChildren();
  textTauntsPanel->DestroyChildren();
  const std::vector<std::string>& owned = Customer::Instance()->ownedNonConsumableIds;
  constexpr const char* everybodys = "Classic";
  const NonConList taunts = DatabaseManager::GetNonConsWithType("taunt");
  for (const auto& taunt : taunts)
    if (taunt->category == everybodys) Add(*taunt);
  for (const auto& taunt : taunts)
    if (taunt->category != everybodys && std::ranges::find(owned, taunt->key) != owned.end()) Add(*taunt);
}

void TauntsPopupController::Add(const TQNonCon& taunt) {
  const bool isPicture = TauntBubble::IsPicture(taunt);
  auto& cell = Templates::Create<TauntBubble>(isPicture ? "Battle/TauntImage" : "Battle/TauntText",
                                              isPicture ? *imageTauntsPanel : *textTauntsPanel);
  cell.SetupTauntBubble(taunt);
  cell.object().Get<Button>()->clicked.Add(this, [this, taunt] {
    CloseButtonPressed();
    chosen(taunt);
  });
}
