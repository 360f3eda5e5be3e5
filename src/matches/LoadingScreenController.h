#pragma once
#include "matches/LoadingScreenControllerV2.h"

class TarvoRawImage;

// The search as it was before: without the two players face to face, with a clock once it takes long. Bots
// come sooner, and new players meet them in one match more.
class LoadingScreenController : public LoadingScreenControllerV2 {
 public:
  void Bind(Binder& bind) override;
  void Opened() override;

  // "0:30"; nothing in the first half minute.
  static std::string ClockText(int64_t searchTime);

 protected:
  const char* TitleOf(GameType type) const override;
  bool IsNewPlayer(GameType gameType) const override;
  std::optional<int> SecondsToBot(GameType gameType) const override;
  bool Accepts(const PlayerData&) const override { return true; }
  const char* StatusWithoutDeck(GameType) const override { return "OPPONENT IS SELECTING THEIR DECK"; }
  void ShowStatus(const std::string& text) override;
  void SetupPlayerVisualAssets() override;
  Routine MeetFaceToFace() override { co_return; }

 private:
  Ref<TarvoRawImage> backgroundImage;
  Ref<Text> searchTimeText;
  int64_t searchTime = 0;  // in seconds

  void UpdateSearchTime();
};
