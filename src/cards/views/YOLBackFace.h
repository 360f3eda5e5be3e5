#pragma once
#include "cards/views/CardFace.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

// The side that tells something about what the card shows. It composes itself when it is turned up.
class YOLBackFace : public CardFace {
 public:
  Ref<Image> frameImage, collectionLogoImage;
  Ref<Image> scrollBarBgImage, scrollBarHandleImage, scrollRectTopImage, scrollRectBottomImage;
  Ref<Text> nameText, dykCopyText;
  Ref<ScrollView> scrollRect;

  void ComposeCard() override;
  void Bind(Binder& bind) override;
  void Update() override;
  virtual void LoadTemplate();
  virtual void LoadDYKText();
  virtual void LoadFrameImage();

 private:
  std::string logoFilekey;

  void LoadCollectionLogo();
  void LoadParentAlbumAssets();
};
