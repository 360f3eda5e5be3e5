#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/popups/SingleSelectPopup.h"

namespace {

// Beside a popup of several choices: the last one that is on can't be turned off.
class OneButtonMustBeSelected : public Component {
 public:
  void Awake() override {
    auto* popup = object().Get<SingleSelectPopup>();
    popup->optionPressed.Add(this, [popup](int) {
      const std::vector<int> selection = popup->Selection();
      for (int i = 0; i < static_cast<int>(popup->buttonsList.size()); ++i) {
        const bool last = selection.size() == 1 && selection[0] == i;
        popup->buttonsList[i]->SetInteractable(!last);
      }
    });
  }
};
Registered<OneButtonMustBeSelected> registered;

}  // namespace
