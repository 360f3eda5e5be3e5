#pragma once
#include "cards/model/RWCollection.h"
#include "engine/ui/CellPool.h"

class Image;
class Panel;
class Text;

// The row above the cards of a collection, in its album's colours: the logo, the name, and how many of the
// cards the player has.
class CollectionHeader : public CellView {
 public:
  void ResetCell();
  void SetCollection(std::shared_ptr<const RWCollection> collection);
  void ShowCell();  // fetches the logo, now that the row is in view
  void RefreshCellView() override { ShowCount(); }

  void Bind(Binder& bind) override;

 private:
  std::shared_ptr<const RWCollection> collection;
  Ref<Image> collectionLogo, albumBg;
  Ref<Panel> progressBar;
  Ref<Text> collectionName, collectionCountLabel;
  Ref<Object> infoButton;

  void ShowAlbum(const std::string& albumKey);
  void ShowCount();
  void InfoButtonPressed();
};
