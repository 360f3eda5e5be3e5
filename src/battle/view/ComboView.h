#pragma once
#include "cards/model/Ability.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "ui/images/TarvoRawImage.h"

// Announces cards that belong together: their sign and their title come in, in one of three ways.
class ComboView : public Component {
 public:
  Routine Play(bool isPlayer, ComboTrigger combo, std::string name);

  void Bind(Binder& bind) override;

 private:
  Ref<CanvasGroup> group;
  Ref<TarvoRawImage> comboImage, comboTextImage;
  Ref<Text> comboName;
  Ref<Object> caption, opponentsCaption;

  static void Load(const std::string& key, TarvoRawImage& picture);
};
