#pragma once
#include "app/BackendRequest.h"
#include "engine/data/OrderedMap.h"
#include "ui/popups/Popup.h"

class Text;

// Stands between protected cards and what they are needed for. It lets them go, and stays open until all of
// them are or the player changes their mind.
class ProtectedCardPopup : public Popup {
 public:
  // How many copies of each card; answers whether they are free now.
  static Answer<bool> AskToRelease(const std::string& text, OrderedMap<int, int> cards);

  void Bind(Binder& bind) override;

 private:
  Ref<Text> protectedCardInfoText;
  OrderedMap<int, int> cardsDictionary;  // yet to be released
  Answer<bool> answer;

  void ReleaseButtonPressed() { StartRoutine(Release()); }
  void NoButtonPressed();
  Routine Release();
};
