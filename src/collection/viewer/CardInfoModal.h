#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/core/Object.h"

class Button;
class Graphic;
class Image;
class Text;

// A panel below the card in the viewer, which the player can fold up: it stays so for all cards. Its layout
// starts from "Collection/InfoPanel", and has what it tells below "content".
class CardInfoModal : public Component {
 public:
  int id = 0;  // see InfoModalStatus

  // Shows itself when the player wants this panel and the card has something to tell.
  void Initialise(const CardModel& card);
  void ToggleExpand();

  void Bind(Binder& bind) override;
  void Awake() override;

 protected:
  CardModel cardModel;
  Ref<Object> content;

  virtual bool HasContent(const RWCardModel& card) const = 0;
  virtual void LoadContent() = 0;
  virtual void Refresh() {}    // the same card, but what the player has may have changed
  void SetLoaded(bool value);  // for those that have to wait for it

 private:
  Ref<Button> expandButton;
  Ref<Image> bannerImage;
  Ref<Graphic> bannerGlow;
  Ref<Object> arrow;
  bool isLoaded = true;

  bool IsFolded() const;
};
