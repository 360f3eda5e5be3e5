#pragma once
#include <vector>

#include "engine/ui/Image.h"

// Several images that fill as one: by themselves in the layout, all images below it.
class MultipleImagesFill : public Component {
 public:
  std::vector<Ref<Image>> images;
  float customStartValue = 0;

  float GetFillAmount() const;
  void SetFillAmount(float fillAmount);
  void SetStartFill() { SetFillAmount(customStartValue); }
  void Bind(Binder& bind) override { bind.Value("startValue", customStartValue); }
  void Awake() override;
};

// Images that fill one after another, like the pieces of a path.
class ImageFillChain : public Component {
 public:
  std::vector<Ref<Image>> images;  // in the order of filling

  float GetFillAmount() const;
  void SetFillAmount(float fillAmount);  // of the whole chain, 0 to 1
  void ReverseFillDirection();           // it fills from its other end
  void ResetFillDirection();
  void Awake() override;

 private:
  std::vector<Ref<Image>> originalOrder;
  std::vector<Image::Origin> originalOrigins;
};
