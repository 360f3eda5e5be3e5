#pragma once
#include "social/profiles/CustomerProfile.h"
#include "ui/popups/Popup.h"

class Text;

// The colour of the player's name on the profile, tried on the name itself.
class ProfileNameColourPopup : public Popup {
 public:
  static ProfileNameColourPopup& Open(const CustomerProfile& profile);
  Event<const std::string&> chosen;  // and kept by the backend

  void Bind(Binder& bind) override;

 private:
  Ref<Text> nameLabel;
  Ref<Object> options, resetButton;
  size_t colourOptionSelected = 0;  // 0: the usual one

  void ColourOptionButtonPressed(size_t option);
  void ResetButtonPressed() { ColourOptionButtonPressed(0); }
  void DoneButtonPressed();
};
