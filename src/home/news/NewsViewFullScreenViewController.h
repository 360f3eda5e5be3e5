#pragma once
#include "cards/model/FeedItemData.h"
#include "ui/popups/Popup.h"

class ScrollView;
class TarvoRawImage;
class Text;
class TextLinks;

// One article. Its links lead into the game, or out of it.
class NewsViewFullScreenViewController : public Popup {
 public:
  static void Open(const FeedItemData& article);

  void Bind(Binder& bind) override;

 private:
  Ref<Text> headerText, contentText, dateText;
  Ref<TextLinks> links;
  Ref<TarvoRawImage> banner;
  std::string linkHighlightColor;
  void Initialise(const FeedItemData& article);
  void LinkPressed();
};
