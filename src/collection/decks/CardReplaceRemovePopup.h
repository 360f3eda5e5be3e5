#pragma once
#include "cards/db/DatabaseManager.h"
#include "ui/popups/Popup.h"

class CardManagerView;
class TagsModal;

// A card large enough to read, and what can be done with it. A button whose action isn't set stays away.
class CardReplaceRemovePopup : public Popup {
 public:
  std::function<void()> add, replace, remove;
  static CardReplaceRemovePopup& Open(const CardModel& card);

  void Bind(Binder& bind) override;
  void Opened() override;

 private:
  Ref<CardManagerView> cardManagerView;
  Ref<TagsModal> tags;
  Ref<Object> addButton, replaceButton, removeButton;
  void Do(const std::function<void()>& action);
};
