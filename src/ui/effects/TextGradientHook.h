#pragma once
#include <string>
#include <vector>

#include "engine/core/Component.h"

// Lets code choose among the gradients that the layout gives a text:
//
//   <Text components="TextGradientHook" gradients="#A7B1DC #7D88B8, #FFFFFF #FFC24B"/>
class TextGradientHook : public Component {
 public:
  std::vector<std::string> presets{"#A7B1DC #7D88B8", "#FFF3C4 #FFC24B"};  // off and on

  void SetGradient(int index, float alpha = 1);
  void Bind(Binder& bind) override;
};

// One gradient an album.
class TextGradientHookAlbumColours : public TextGradientHook {
 public:
  using TextGradientHook::SetGradient;
  void SetGradient(const std::string& albumCode);  // an unknown code changes nothing
};
