#pragma once
#include <string>
#include <vector>

#include "app/RWFirebaseRequest.h"
#include "engine/ui/ListView.h"
#include "ui/popups/Popup.h"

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

// Pages of pictures that explain a feature. The operator says how many there are.
class HelpPopupController : public Popup, public ListSource {
 public:
  enum Section { Collection = 1, Trading, Decks, Challenges, Friends, Crafting };

  static void Open(int section);

  void Bind(Binder& bind) override;
  void Awake() override;
  void Opened() override;

  int GetNumberOfCells(ListView&) override { return imagesCount; }
  float GetCellViewSize(ListView&, int) override;
  CellView* GetCellView(ListView&, int dataIndex, int) override;

 private:
  Ref<ListView> scroller;
  Ref<PageCarousel> pages;
  Ref<Object> waiting;
  std::string helpImagesFolder;  // the section's name
  int imagesCount = 0;
  std::vector<HelpInfo> helpInfo;
  RWFirebaseRequest request;

  void Loaded(int count);
};
