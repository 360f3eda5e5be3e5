#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/core/Object.h"

class CardManagerView;
class TarvoRawImage;

// A place on a profile for a picture or a card.
class ProfileSlot : public Component {
 public:
  Event<> pressed;

  void ShowPicture(const std::string& fileKey);
  void ShowCard(const CardModel& card);  // null shows the place empty
  void ShowEmpty();
  void Hide();  // keeps the place in its row

  void Bind(Binder& bind) override;

 private:
  Ref<TarvoRawImage> picture;
  Ref<CardManagerView> card;
  Ref<Object> filled, emptyOverlay;

  void Show(bool visible, bool isFilled);
};
