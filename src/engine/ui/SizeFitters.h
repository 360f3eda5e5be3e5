#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

// Makes its object as large as what it holds asks for.
class ContentSizeFitter : public Arranger {
 public:
  enum class Fit { None, Width, Height, Both } fit = Fit::Both;
  bool Fits(int axis) const { return fit == Fit::Both || fit == (axis == 0 ? Fit::Width : Fit::Height); }

  void Arrange(int axis) override;
  void Bind(Binder& bind) override;
};

// Keeps width / height.
class AspectRatioFitter : public Arranger, public LayoutSource {
 public:
  float ratio = 1;
  // Inside: the largest that the parent holds. Around: the smallest that covers it.
  enum class Mode { HeightFollows, WidthFollows, Inside, Around } mode = Mode::HeightFollows;

  void SetRatio(float value);
  void Arrange(int axis) override;
  Length Wish(int axis) const override;
  void Bind(Binder& bind) override;
};

// Keeps its object clear of the notch and of the bars of the phone. The object is to fill its parent.
class SafeArea : public Arranger {
 public:
  void Awake() override;
  void Arrange(int axis) override;
};
