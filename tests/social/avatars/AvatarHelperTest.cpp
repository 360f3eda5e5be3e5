#include "social/avatars/AvatarHelper.h"

#include "app/AppStaticData.h"
#include "ui/GameScreenTest.h"

TEST_F(GameScreenTest, AFaceComesOnceItsProfileCanBeReadAndIsThereAtOnceAfterwards) {
  constexpr const char *robot = "1001", *nobody = "nobody";
  AppStaticData::Get().configuration.cdnPath = services->network->Address() + "cdn";
  Object& face = Templates::Create("Battle/Avatar", world->Root());
  AvatarHelper& avatar = *face.Get<AvatarHelper>();
  const auto shown = [&] { return face.Find("avatarImage")->ActiveSelf(); };
  services->network->faults = {.lostAnswers = 1000, .only = "cust_profiles"};
  avatar.LoadAvatarForUser(robot);
  Wait(20);
  EXPECT_FALSE(shown());
  services->network->faults = {};
  WaitUntil(shown);
  avatar.LoadAvatarForUser(nobody);
  EXPECT_FALSE(shown());
  avatar.LoadAvatarForUser(robot);
  EXPECT_TRUE(shown()) << "a row is his again";
}
