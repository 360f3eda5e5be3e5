#pragma once
#include <string>
#include <vector>

#include "app/RWFirebaseRequest.h"
#include "engine/ui/ListView.h"
#include "ui/navigation/BackHandler.h"

class PageCarousel;

// What a help card says.
struct HelpInfo {
  std::string localisationKey, flavourText;  // the text stands in where there is no translation
  template <class V>
  void Members(V&& v) {
    v("localisationKey", localisationKey);
    v("flavourText", flavourText);
  }
  std::string Text() const;
};

// Pages of pictures that explain a feature. The operator says how many there are. It lives in the screen that
// it explains; that screen sets the section.
class HelpPopupController : public BackHandler, public ListSource {
 public:
  enum Section { Collection = 1, Trading, Decks, Challenges, Friends, Crafting };

  HelpPopupController() : BackHandler(Rank::Popup) {}

  int helpValue = 0;             // a Section; others keep the folder
  std::string helpImagesFolder;  // the section's name
  int imagesCount = 0;

  void Show();
  void Hide();
  void Setup();

  void Bind(Binder& bind) override;
  void Awake() override;
  void Opened() override { Setup(); }
  void Hidden() override;
  void BackPressed() override { Hide(); }

  int GetNumberOfCells(ListView&) override { return imagesCount; }
  float GetCellViewSize(ListView&, int) override;
  CellView* GetCellView(ListView&, int dataIndex, int) override;

 private:
  Ref<ListView> scroller;
  Ref<PageCarousel> pages;
  std::vector<HelpInfo> helpInfo;
  RWFirebaseRequest request;

  void Loaded(int count);
};
