#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/core/Object.h"
#include "engine/ui/ThemeColour.h"

class Image;
class Panel;
class Text;

// What the player has of a card, in tags below it: the copies, how many of them are locked, whether the card
// is new, a favourite or an ingredient of some fusion, and how far its own fusion is.
class CardOwnershipView : public Component {
 public:
  // Null shows nothing. A card just revealed counts as new when the player had none.
  void Show(const CardModel& card, bool justRevealed = false);
  // As the ingredient of a fusion that takes so many of them.
  void ShowIngredient(const CardModel& card, int have, int need);

  void Bind(Binder& bind) override;

 private:
  Ref<Object> newObject, duplicatesContainer, lockedObject, favouriteObject, ingredientObject;
  Ref<Object> progressContainer;
  Ref<Text> duplicatesText, lockedText, progressBarText;
  Ref<Image> duplicatesTagImage, lockedTagImage, fusionProgressContainerImage;
  Ref<Panel> progressBar;

  void ShowTags(const CardModel& card, bool justRevealed);
  void ShowFusion(const RWCardModel& card);
  void ShowProgress(const std::string& text, int have, int need, ThemeColour colour);
};
