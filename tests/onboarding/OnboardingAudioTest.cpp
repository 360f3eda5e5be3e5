#include "onboarding/OnboardingAudio.h"

#include "app/LocalisationAudio.h"
#include "app/LocalisationManager.h"
#include "engine/ui/Toggle.h"
#include "ui/GameScreenTest.h"

struct OnboardingAudioTest : GameScreenTest {
  // How long something is said, until nothing has been for three seconds.
  double Told(const OnboardingAudio& audio) {
    double told = 0;
    for (double silent = 0; silent < 3; world->Step(0.1)) {
      silent = audio.Speaks() ? 0 : silent + 0.1;
      if (audio.Speaks()) told += 0.1;
    }
    return told;
  }
};

TEST_F(OnboardingAudioTest, TellsEachPictureInEveryLanguage) {
  for (const Language& language : LocalisationManager::Get().Languages()) {
    LocalisationManager::Get().SetLanguage(language.key);
    Open("IntroScene");
    auto& audio = *world->Find<OnboardingAudio>();
    for (int picture = 1; picture <= 5; ++picture) {
      EXPECT_EQ(audio.Speaks(), picture <= 4) << language.key << picture;
      Press("resumeButton");
    }
  }
}

TEST_F(OnboardingAudioTest, TellsAllAtAStretch) {
  Open("HomePieces");
  Toggle& voice = *world->Find("voice")->Get<Toggle>();
  const OnboardingAudio& audio = *voice.object().GetInChildren<OnboardingAudio>();
  EXPECT_EQ(Told(audio), 0);
  voice.SetOn(true);
  EXPECT_GT(Told(audio), 8);
  voice.SetOn(false);
  voice.SetOn(true);
  Wait(1);
  EXPECT_TRUE(audio.Speaks());
  voice.SetOn(false);
  EXPECT_FALSE(audio.Speaks());
}
