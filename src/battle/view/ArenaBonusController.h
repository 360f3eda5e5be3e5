#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

// The badge on a card that the arena strengthens. It closes round the bonus and carries it into the power,
// all by itself once it is shown; then it is gone.
class ArenaBonusController : public Component {
 public:
  static constexpr double arrives = 1.4;  // seconds until the bonus is in the power

  void SetCollectionBoost(const std::string& collectionKey, int boost);
  bool AnimatorIsPlaying() const { return object().ActiveSelf(); }

  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  Ref<Text> bonusText;
  std::vector<Ref<Image>> segments;
};
