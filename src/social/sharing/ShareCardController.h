#pragma once
#include "cards/db/DatabaseManager.h"
#include "social/sharing/SharedPicture.h"

class CardManagerView;

// One card.
class ShareCardController : public SharedPicture {
 public:
  void Show(int cardModelIDToShare, const std::string& from);
  void GetText(std::function<void(const std::string&)> got) override;
  void Bind(Binder& bind) override;

 private:
  Ref<CardManagerView> cardManagerView;
  CardModel card;
  std::string source;
};
