#pragma once
#include <string>
#include <vector>

#include "ui/popups/Popup.h"

class Button;
class Text;

// A popup of options of which one is selected. The layout holds the options as buttons below "options", or
// leaves that empty for SetOptions.
class SingleSelectPopup : public Popup {
 public:
  std::vector<Ref<Button>> buttonsList;
  int selectedIndex = 0;
  Event<int> optionPressed;

  void SetTitle(const std::string& title);
  void SetOptions(const std::vector<std::string>& labels);

  void SetButtonSelected(int index) { ShowOption(index, true); }
  void SetButtonUnselected(int index) { ShowOption(index, false); }
  virtual void DoneButtonPressed();  // takes its leave, more slowly than others

  virtual int CheckCurrentSelection() { return selectedIndex; }  // asked at each showing
  virtual void OptionPressed(int index);
  virtual void UpdateButtonSelectedStatus();
  virtual std::vector<int> Selection() const { return {selectedIndex}; }

  void Bind(Binder& bind) override;
  void Awake() override;
  void Opened() override;

 private:
  Ref<Text> titleLabel;
  Ref<Object> options;
  void CollectOptions();
  void ShowOption(int index, bool selected);
};
