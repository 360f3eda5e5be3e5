#pragma once
#include "cards/ownership/RWDeck.h"
#include "engine/ui/CellPool.h"

class Image;
class Text;

// What the deck list says about a deck besides its name.
struct DeckBanners {
  bool selected = false, incomplete = false, lastPlayed = false, fresh = false;
};

// A deck in the deck list: its sleeve, its name, and a banner.
class DeckCell : public CellView {
 public:
  void SetData(const RWDeck& deck, const DeckBanners& banners, std::function<void()> pressed);
  void LoadDeckImage();
  void Bind(Binder& bind) override;

 private:
  Ref<Image> deckContainerImage, deckCardbackImage;
  Ref<Text> nameLabel, bannerLabel;
  Ref<Object> selectedBorder, banner;
  std::string sleeve, cardBack;
  std::function<void()> pressed;
};

// The place in front of all decks from which a new one is begun.
class NewDeckCell : public CellView {
 public:
  void SetData(const std::string& text, bool locked, bool possible, std::function<void()> pressed);
  void Bind(Binder& bind) override;

 private:
  Ref<Text> label;
  Ref<Object> lockIcon;
  std::function<void()> pressed;
};
