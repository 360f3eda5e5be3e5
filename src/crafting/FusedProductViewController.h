#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/core/Object.h"

class CardManagerView;
class Clips;
class TarvoRawImage;

// Shows a card that was just made out of others: AppStaticData says which. The scene lies over the one in
// which it was made.
class FusedProductViewController : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  CardModel card;
  Ref<CardManagerView> cardManagerView;
  Ref<Clips> playableDirector;
  Ref<TarvoRawImage> backgroundImage;
  Ref<Object> loadingSpinner, newTag;
  bool backgroundLoaded = false;

  Routine Reveal();
  void LoadBackground(const std::string& key);
  void ShowRarity();
  void ShareButtonPressed();
  void CloseScene();
};
