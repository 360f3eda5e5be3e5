#pragma once
#include "cards/ownership/RWDeck.h"
#include "engine/core/Binder.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "ui/popups/Popup.h"

class Button;
class Image;
class TextField;

// Gives a deck its name, its sleeve and its card back, and keeps it.
class DeckSaveController : public Popup {
 public:
  Event<const RWDeck&> saved;

  DeckSaveController() { comesBack = true; }
  void Setup(const RWDeck& deck, const char* title);  // one without a key is new
  void Bind(Binder& bind) override;
  void Close() override;

 private:
  // The cosmetics of one kind that the player may use, by key. What begins with a '!' is the heading of those
  // after it.
  struct Choice : Referable, ListSource {
    std::vector<std::string> keys;
    std::string chosen;
    std::function<std::string(const std::string&)> pictureOf;
    std::function<void()> changed;

    int GetNumberOfCells(ListView&) override { return static_cast<int>(keys.size()); }
    float GetCellViewSize(ListView& list, int dataIndex) override;
    CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;
  };

  Ref<ListView> scroller, cardBackScroller;
  Ref<TextField> inputField;
  Ref<Text> titleLabel;
  Ref<Object> limitLabel;
  Ref<Button> saveDeckButton;
  Ref<Image> deckSleeveImage, deckCardbackImage;

  RWDeck newDeck;
  std::optional<RWDeck> before;  // none for a new deck
  bool unanswered = false;       // the write may still arrive
  Choice sleeves, cardBacks;
  bool holdsDefaultName = false;  // which goes as soon as the player begins to write

  void LoadDeckImages();
  void ChoicesChanged();
  void CheckIfCanSaveDeck();
  void InputFocused();
  void SaveDeckButtonPressed();
};

// The heading of the cosmetics that follow it.
class DeckSeparatorCellView : public CellView {
 public:
  void SetupCell(const std::string& text) { label->SetText(text); }
  void Bind(Binder& bind) override { bind("label", label); }

 private:
  Ref<Text> label;
};

// One sleeve or card back to choose.
class DeckImageCellView : public CellView {
 public:
  void SetData(const std::string& picture, bool selected, std::function<void()> pressed);
  void LoadDeckImage();
  void Bind(Binder& bind) override;

 private:
  Ref<Image> cellImage;
  Ref<Object> selectedImage;
  std::string picture;
  std::function<void()> pressed;
};
