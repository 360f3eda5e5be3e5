#include "cards/views/CardManagerView.h"
#include "engine/ui/ComponentTypes.h"

namespace {

// Draws the cards that the layout names below its object, whenever that is shown.
struct LaidOutCards : Component {
  void OnEnable() override {
    After(0, [this] {
      for (CardManagerView* card : object().GetAllInChildren<CardManagerView>()) card->ComposeCardModel();
    });
  }
};
Registered<LaidOutCards> registered;

}  // namespace
