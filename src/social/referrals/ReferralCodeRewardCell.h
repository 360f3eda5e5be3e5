#pragma once
#include <functional>

#include "engine/core/Object.h"

class Image;
class TarvoRawImage;
class Text;

// What a number of friends brings, or one of them: a golden row once it can be claimed.
class ReferralCodeRewardCell : public Component {
 public:
  struct Content {
    std::string title, reward, picture;  // the last one is a file key; empty keeps the layout's
    int64_t reached = 0, needed = 0;     // friends; nothing needed: no bar
    std::function<void()> claim;         // empty: not yet
  };
  void Show(Content newContent);
  void Bind(Binder& bind) override;

 private:
  Content content;
  Ref<TarvoRawImage> backgroundImage;
  Ref<Image> friendsImage;
  Ref<Text> tierLabel, rewardLabel, progressLabel;
  Ref<Object> ready, progress, progressFill, claimButton;
};
