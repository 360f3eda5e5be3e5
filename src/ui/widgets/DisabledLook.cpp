#include "engine/core/Binder.h"
#include "engine/core/Object.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Theme.h"

namespace {

// What a coloured button wears while it can't be used: grey with light words, as they may tell why, or how
// long it takes. The theme gives it to all of them.
class DisabledLook : public Component {
 public:
  void Update() override {
    const bool usable = object().Get<Button>()->Interactable();
    if (usable == !colours) return;
    usable ? TakeOff() : PutOn();
  }

 private:
  struct Colours {
    Fill fill;
    Color shadow;
    std::vector<Ref<Graphic>> inks;  // that were dark, for the bright colour
  };
  std::optional<Colours> colours;  // its own ones, while it wears the grey

  void PutOn() {
    const Theme& theme = Theme::Get();
    Shape& shape = object().Get<Panel>()->shape;
    colours = {shape.fill, shape.shadowColor, {}};
    shape.fill = Fill::Vertical(theme.ColorOf("disabled"), theme.ColorOf("disabledDeep"));
    shape.shadowColor = Color::Clear();
    for (Graphic* graphic : object().GetAllInChildren<Graphic>(true)) {
      if (graphic->color != theme.ColorOf("onAccent")) continue;
      graphic->color = theme.ColorOf("ink");
      colours->inks.push_back(*graphic);
    }
  }

  void TakeOff() {
    const Theme& theme = Theme::Get();
    Shape& shape = object().Get<Panel>()->shape;
    shape.fill = colours->fill;
    shape.shadowColor = colours->shadow;
    for (const Ref<Graphic>& graphic : colours->inks)
      if (graphic && graphic->color == theme.ColorOf("ink")) graphic->color = theme.ColorOf("onAccent");
    colours.reset();
  }
};
Registered<DisabledLook> registered;

}  // namespace
