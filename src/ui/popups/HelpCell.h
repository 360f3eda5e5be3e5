#pragma once
#include <string>

#include "engine/ui/CellPool.h"

class TarvoRawImage;
class Text;
struct HelpInfo;

// One help card: a picture and what it shows.
class HelpCell : public CellView {
 public:
  void SetData(const HelpInfo& info, const std::string& folder, int number);  // counted from 1
  void Bind(Binder& bind) override;

 private:
  Ref<TarvoRawImage> cellImage;
  Ref<Text> helpText;
};
