#pragma once
#include <string>
#include <vector>

#include "engine/core/Object.h"

class Button;

// What the tab bars share: equally wide tabs, and a light that glides to the chosen one. The layout says
// which:
//
//   <Template src="TabBarController" tabs="All, Owned, Missing"/>
//   <Template src="BottomTabBarController" tabs="Cards, Decks" icons="Icons/Cards, Icons/Decks"/>
//
// Presses go to `delegateObject`, by itself the nearest object around it that takes them.
class TabRow : public Component {
 public:
  Ref<Object> delegateObject;

  int TabCount() const { return static_cast<int>(tabs.size()); }
  Button* GetButton(int index) const;  // null when there is no such tab
  int SelectedIndex() const { return selected; }
  void SetButtonTexts(const std::vector<std::string>& texts);  // extra ones are ignored
  void SetButtonsToInteractable();
  void ShowTab(int index, bool shown);    // the others share the width
  void SetBadge(int index, int count);    // so many things wait there
  void ButtonPressedForIndex(int index);  // as if the player had pressed it

  void Bind(Binder& bind) override;
  void Awake() override;

 protected:
  explicit TabRow(const char* tabTemplate) : tabTemplate(tabTemplate) {}
  void Highlight(int index);  // only its looks
  virtual void Report(int index) = 0;
  template <class Delegate>
  Delegate* FindDelegate() const {
    return (delegateObject ? *delegateObject : object()).template GetInParent<Delegate>();
  }
  std::vector<std::string> titles;  // by localisation key

 private:
  const char* tabTemplate;
  std::vector<std::string> icons;
  Ref<Object> row, light;
  std::vector<Ref<Button>> tabs;
  int selected = 0;
  void AddTab(const std::string& icon, size_t index);
  void Arrange();
};
