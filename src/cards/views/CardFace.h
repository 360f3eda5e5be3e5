#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/core/Tween.h"
#include "ui/images/ImageLoader.h"

// One side of a card. A loading picture covers the places of what comes from the network until all of it is
// there.
class CardFace : public Component {
 public:
  CardModel cardModel;
  Shared<RWCollection> collection;
  Ref<Graphic> loadingImage;
  bool fullSize = false;                   // else the pictures are the reduced ones
  bool forceOwned = false;                 // drawn as owned, whatever the player has
  bool loadOnEnable = false;               // composes itself each time it is shown
  bool owned = true, isProtected = false;  // as drawn
  bool loaded = false;

  virtual void SetCardData(CardModel card, Shared<RWCollection> itsCollection);
  virtual void ComposeCard();
  // Something that the face waited for has ended; `increment` when it has brought what it should.
  virtual void imageLoaded(const ImageRequestPtr& request, bool increment);
  virtual void DisableLoadingImage();
  virtual void CardRecycled();
  virtual void LoadVisualEffects() {}

  void Load();
  void LaunchAR();  // shows the card as if it lay before the player
  bool Complete() const { return imageLayersLoaded >= imageLayers; }
  bool Settled() const;  // all that comes has come, and nothing covers it any more

  void Bind(Binder& bind) override;
  void Awake() override;
  void OnEnable() override;
  void OnDestroy() override { CardRecycled(); }

 protected:
  int imageLayers = 0, imageLayersLoaded = 0;
  std::vector<ImageRequestPtr> imageRequests;

  // Shows the picture in the view once it is there, unless the face wants another by then.
  void LoadLayer(const Ref<Image>& view, std::string& wantedKey, const std::string& key, bool greyscale);
  // Of a card whose collection the catalogue lacks, the logo counts as being there.
  void LoadLogo(const Ref<Image>& view, std::string& wantedKey);
  void Composed();  // what is there at once was never covered
  void CoverWithLoadingImage();

 private:
  Tween uncovering;
};
