#pragma once
#include "cards/model/TQNonCon.h"
#include "engine/core/Tween.h"
#include "engine/ui/Text.h"
#include "ui/images/TarvoRawImage.h"

// A taunt: words or a picture. In the list it can be chosen; beside an avatar it is said, and goes again.
class TauntBubble : public Component {
 public:
  static constexpr double readingTime = 4;

  void SetupTauntBubble(const TQNonCon& taunt, bool isInDropDownView);
  void Say(const std::string& text);
  void Say(const TQNonCon& taunt, bool stays = false);

  static bool IsPicture(const TQNonCon& taunt) { return taunt.tauntType != "text"; }
  // Long ones go on in a second line, from the third blank.
  static std::string InLines(std::string words);

  void Bind(Binder& bind) override;

 private:
  Ref<Text> tauntLabel;
  Ref<TarvoRawImage> tauntImage;
  Tween saying;

  Vec2 SizeFor(const std::string& words) const;
  void Appear(bool stays);
};
