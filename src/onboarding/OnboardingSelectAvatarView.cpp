#include "account/Customer.h"
#include "account/PrefsHelper.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "onboarding/OnboardingController.h"
#include "social/avatars/AvatarHelper.h"
#include "social/avatars/Avatars.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {

// The faces that everybody may have; a touch puts one on.
class OnboardingSelectAvatarView : public Component {
 public:
  void Bind(Binder& bind) override {
    bind("hero", hero)("heroImage", heroImage)("faces", faces)("loadingSpinner", loadingSpinner);
    bind.Action("NextPressed", &OnboardingSelectAvatarView::NextPressed);
  }
  void Start() override { StartRoutine(LoadData()); }

 private:
  Ref<Object> hero, faces, chosen, loadingSpinner;
  Ref<TarvoRawImage> heroImage;

  Routine LoadData() {
    const std::string worn = Customer::Instance()->custProfile.avatar;
    std::vector<std::string> keys;
    while ((keys = co_await Avatars::Classic()).empty()) co_await Seconds(1);  // nobody has to wait for them
    loadingSpinner->SetActive(false);
    for (const std::string& key : keys) {
      Object& face = Templates::Create("Onboarding/AvatarFace", *faces);
      face.name = key;
      ImageManager::LoadImageForKey(AvatarHelper::PictureOf(key),
                                    face.Find("avatarImage")->Get<TarvoRawImage>());
      face.Get<Button>()->clicked.Add(this, [this, key, &face] { AvatarSelected(face, key); });
      if (!chosen || key == worn) AvatarSelected(face, key);
    }
  }

  void AvatarSelected(Object& face, const std::string& key) {
    if (chosen == &face) return;
    for (const auto& [each, isChosen] : {std::pair(chosen.Get(), false), {&face, true}}) {
      if (!each) continue;
      each->Find("light")->SetActive(isChosen);
      each->Find("selectedImage")->SetActive(isChosen);
    }
    chosen = &face;
    ImageManager::LoadImageForKey(AvatarHelper::PictureOf(key, true), heroImage);
    hero->rect.SetScale(0.8f);
    TweenTo(hero, Property::Scale, 1, 0.3).Ease(Easing::OutBack);
    Customer::Instance()->custProfile.avatar = key;
    Avatars::Wear(key);
  }

  void NextPressed() {
    object().GetInParent<OnboardingController>()->UpdateTutorialStep(OnboardingController::Nickname);
    if (!PrefsHelper::CheckTutorial("set_avatar")) PrefsHelper::SetGetStartedTaskComplete("set_avatar");
  }
};
Registered<OnboardingSelectAvatarView> registered;

}  // namespace
