#pragma once
#include <string>
#include <vector>

#include "engine/core/Component.h"

class Text;

// One text on several labels, such as a name and its shadow: all texts below it.
class MultiTextFieldUpdater : public Component {
 public:
  std::vector<Ref<Text>> labels;
  bool onlyActive = false;

  void SetText(const std::string& text);
  std::string GetActiveText() const;  // of the label written last

  void Bind(Binder& bind) override;

 private:
  Ref<Text> last;
};
