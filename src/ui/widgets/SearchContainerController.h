#pragma once
#include <functional>
#include <string>

#include "engine/core/Object.h"

class Text;
class TextField;

// The search field above a list, with the button to its filters and a badge that counts them.
class SearchContainerController : public Component {
 public:
  Ref<TextField> searchBar;
  std::function<int()> GetCountOfFilters;  // asked every frame
  Event<const std::string&> searched;      // a moment after the last letter, or when the text was cleared
  Event<> filterPressed;

  void Clear();
  // Whether the name holds what is searched, whatever the case and the accents.
  bool Fits(const std::string& name) const;
  void Bind(Binder& bind) override;
  void Update() override;

 private:
  Ref<Object> clearButton, badge;
  Ref<Text> badgeLabel;
  Timer typing;
  int count = 0;
  void TextChanged();
  void FilterPressed() { filterPressed(); }
};
