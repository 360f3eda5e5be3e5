#pragma once
#include <functional>
#include <string>

#include "engine/core/Object.h"

// What a picture to share is about. It stands on the picture's root; ShareViewController adds who sends it.
class SharedPicture : public Component {
 public:
  Ref<Object> ownName;      // where the picture itself has it, besides its foot
  Ref<Object> otherPlayer;  // a part that shows somebody else, and that the player may hide
  std::string deckCode;     // to be copied, too
  bool failed = false;      // there is nothing to share

  virtual bool IsReady() const { return true; }  // besides its cards
  // The words that go with the picture, once it is to be sent.
  virtual void GetText(std::function<void(const std::string&)> got) { got(""); }
};
