#pragma once
#include "social/sharing/SharedPicture.h"
#include "ui/popups/Popup.h"

class AvatarHelper;
class Button;
class Image;
class RWDeck;
class Text;
class Toggle;

// A picture to be sent to others, with the player's name and a code that leads into the game. What the screen
// shows is what they get.
class ShareViewController : public Popup {
 public:
  // `source` says for the statistics where the player did it: "single_card_collection".
  static void ShareCard(int cardModelIDToShare, const std::string& source);
  static void ShareDeck(const RWDeck& deck);  // nothing for an empty one

  // Any other: the layout has a SharedPicture of that class, which the caller fills.
  template <class Picture>
  static Picture& Open(const std::string& layout) {
    return static_cast<Picture&>(Open(layout));
  }

  void Bind(Binder& bind) override;
  void Update() override;

 private:
  Ref<Object> imageHolder, loadingSpinner, copyButton;
  Ref<SharedPicture> imageToShare;
  Ref<Text> copyLabel;
  Ref<Button> shareButton;

  // --- Who sends it ---
  Ref<AvatarHelper> avatar;
  Ref<Text> nicknameLabel, rankLabel, referralLabel;
  Ref<Image> qrCodeImage;
  Ref<Object> referralSwitch, otherSwitch;
  Ref<Toggle> nameToggle, referralToggle, otherToggle;

  static SharedPicture& Open(const std::string& layout);
  void ShowSender();
  void ShowName(bool shown);
  void ShowReferralCode(bool shown);
  void AskForReferralCode();
  bool IsReady() const;
  void CopyPressed();
  void ShareButtonPressed();
  Routine Share();
};
