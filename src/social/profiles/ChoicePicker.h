#pragma once
#include <string>
#include <vector>

#include "engine/ui/ListView.h"
#include "ui/popups/Popup.h"

class Button;
class ChoicePicker;
class TarvoRawImage;
class Text;
struct TQNonCon;

// Something that a player can show to others or at home.
struct Choice {
  std::string key;
  // How to get what isn't the player's yet: at a level, or with a product of the shop.
  int level = 0;
  std::string product;
  bool IsOwn() const { return level == 0 && product.empty(); }
};

// One choice as its layout shows it.
class ChoiceView : public Component {
 public:
  enum class Mark { None, Chosen, Starred, Open };
  Choice choice;

  void Show(ChoicePicker& picker, const Choice& shown);
  void SetMark(Mark mark, bool stamps);

  void Bind(Binder& bind) override;

 private:
  Ref<TarvoRawImage> picture;
  Ref<Object> selectedImage, light, starredImage, notStarredImage, earnPanel, shade;
  Ref<Text> earnLabel;
  Ref<ChoicePicker> owner;
  Mark shownMark = Mark::None;
  void Pressed();
};

// A full screen of things to choose from: the player's own first, then everybody's, then what can still be
// earned, each with the way to it. Only the player's own can be chosen.
class ChoicePicker : public Popup, public ListSource {
 public:
  int GetNumberOfCells(ListView&) override { return static_cast<int>(rows.size()); }
  float GetCellViewSize(ListView&, int dataIndex) override;
  CellView* GetCellView(ListView& list, int dataIndex, int) override;

  void BackPressed() override { Close(); }
  void Update() override;

 protected:
  friend class ChoiceView;
  struct Shape {
    const char* type;  // of the cosmetics
    const char* row;   // the layout of three
    float height;
    const char *ownHeading, *classicHeading;
  };
  explicit ChoicePicker(const Shape& shape) : shape(shape) {}

  void BindList(Binder& bind);
  // Asks anew what the player owns, and lists it between what everybody has and what is still to be earned.
  Routine Load();
  void ShowMarks(bool stamps = true);  // of those in view, after a change

  virtual Answer<std::vector<std::string>> Everybodys() = 0;
  virtual void ShowPicture(const Choice& choice, TarvoRawImage& picture) = 0;
  virtual ChoiceView::Mark MarkOf(const Choice& choice) const = 0;
  virtual void Choose(ChoiceView& pressed) = 0;

 private:
  struct Row {
    const char* heading = nullptr;  // or up to three
    std::vector<Choice> choices;
  };
  const Shape shape;
  std::vector<Row> rows;
  std::vector<std::string> everybodys;
  Ref<ListView> scroller;
  Ref<Object> spinner;
  size_t ownedCount = 0;

  void ShowRows();
  void AddSection(const char* heading, const std::vector<Choice>& choices);
  void TellHowToEarn(const Choice& choice);
};
