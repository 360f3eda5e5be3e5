#include "crafting/ingredients/LastCardWarningPopup.h"

#include "app/Localised.h"
#include "cards/db/DatabaseManager.h"
#include "ui/popups/BasicPopupController.h"

Answer<bool> LastCardWarningPopup::Ask(const std::string& text, const std::vector<int>& cards) {
  std::vector<std::string> names;
  for (const int id : cards) {
    const CardModel card = DatabaseManager::GetCardModel(id);
    if (card && std::ranges::find(names, card->name) == names.end()) names.push_back(card->name);
  }
  return BasicPopupController::Warn(Localised::Of("Your last copies"),
                                    Localised::Of(text, fmt::format("{}", fmt::join(names, ", ")),
                                                  Localised::Of("Are you sure you want to continue?")),
                                    "Continue");
}
