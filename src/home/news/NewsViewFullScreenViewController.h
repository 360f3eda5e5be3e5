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
  // The pressed picture grows into the one above the text.
  static void Open(const FeedItemData& article, const Object* pressed = nullptr);

  void Bind(Binder& bind) override;

 private:
  Ref<Text> headerText, contentText, dateText;
  Ref<TextLinks> links;
  Ref<TarvoRawImage> banner;
  Ref<Object> picture, text;
  std::string linkHighlightColor;
  void Initialise(const FeedItemData& article);
  void Grow(const Rect& from);
  void LinkPressed();
};
