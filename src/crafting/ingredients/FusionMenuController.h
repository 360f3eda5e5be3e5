#pragma once
#include "cards/db/DatabaseManager.h"
#include "crafting/formulas/CraftingRequests.h"
#include "ui/popups/Popup.h"

class Button;
class FusionCardManagerRowCellView;
class Text;

// The formula of a fusion card: the card above, its ingredients below with what the player has of each, and
// the button that fuses them.
class FusionMenuController : public Popup {
 public:
  // Null when the formula can't be had, which the player has been told.
  static Answer<Ref<FusionMenuController>> Open(int formulaID);

  // The copies of each ingredient that stand between the player and the fusion.
  struct Needs {
    bool enough = true;
    OrderedMap<int, int> protectedCopies;  // that have to be let go
    std::vector<int> lastCards;            // nothing would be left of these
  };
  static Needs NeedsOf(const FusionFormulaResponse& formula);

  FusionMenuController() { comesBack = true; }
  void Bind(Binder& bind) override;
  void Awake() override;
  void Opened() override { SetFormulaResponse(response); }

 private:
  int formulaID = 0;
  int unclaimed = 0;  // a fusion of which it isn't known whether its card was claimed
  FusionFormulaResponse response;
  CardList displayCardModelsForZoomedInView;  // the ingredients, then what they make
  Ref<FusionCardManagerRowCellView> middleFusionCardView;
  std::vector<Ref<FusionCardManagerRowCellView>> cardManagerViewsList;
  Ref<Object> bottomRow;
  Ref<Button> fuseButton;
  Ref<Text> nameLabel;
  RoutineHandle fusing;

  void SetFormulaResponse(const FusionFormulaResponse& formula);
  void ReloadFormula();
  void ZoomInOnCardModel(const CardModel& card);
  void FuseButtonPressed();
  Routine Fuse();
  Routine FuseCurrentCardModel(FusionFormulaResponse seen);
};
