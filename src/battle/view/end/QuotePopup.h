#pragma once
#include <span>

#include "engine/ui/Text.h"

// Words of somebody wise, one at random.
class QuotePopup : public Component {
 public:
  struct Quote {
    const char *words, *name;
  };

  void GetQuoteForLabel();
  virtual std::span<const Quote> Quotes() const = 0;

  void Bind(Binder& bind) override;
  void Start() override { GetQuoteForLabel(); }
  void OnEnable() override;

 private:
  Ref<Text> popupLabel, nameLabel;
};

// For whoever has won, and for whoever needs comfort.
class WinnerPopup : public QuotePopup {
 public:
  std::span<const Quote> Quotes() const override;
};
class LoserPopup : public QuotePopup {
 public:
  std::span<const Quote> Quotes() const override;
};
