#pragma once
#include "ui/popups/BasicPopupController.h"

class TarvoRawImage;
struct Fusion;
struct FusionMatchResponse;

// Asks before a card is crafted, and before a running job is given up: what it is about, and the time.
class CraftingConfirmPopup : public BasicPopupController {
 public:
  // With a warning when one of the cards used is as rare as the result.
  static Answer<bool> AskToCraft(const FusionMatchResponse& match, int generator, bool warning);
  static Answer<bool> AskToCancel(const Fusion& job);

  void Bind(Binder& bind) override;

 private:
  Ref<TarvoRawImage> rarityImage;
  Ref<Text> timeLabel;
  Ref<Object> warningLabel;
  static CraftingConfirmPopup& Open(const std::string& question, int64_t seconds);
};
