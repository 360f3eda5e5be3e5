#pragma once
#include "engine/ui/CellPool.h"

class TarvoRawImage;
class Text;

struct ShownCard {
  std::string album, key, name, fact;
};

// A card in a row: a tap opens it, and it can be carried away.
class ShowcaseCard : public CellView {
 public:
  ShownCard card;

  void Show(const ShownCard& shown);
  void Bind(Binder& bind) override;

 private:
  void CardPressed();

  Ref<TarvoRawImage> picture;
  Ref<Object> frame;
  Ref<Text> nameLabel, factLabel;
};
