#pragma once
#include "engine/ui/ListView.h"

class Image;

// Pages side by side in a list, with a dot for each. A swipe turns one page, however short it was; with
// `turnEvery` they also turn by themselves, after the last one to the first, or with `thereAndBack` the way
// back.
//
//   <Object components="PageCarousel" turnEvery="8">
//     <ListView id="scroller" direction="horizontal"/>      each cell as wide as the list
//     <Object id="indexMarkerContainer" layout="row" spacing="18"/>
class PageCarousel : public Component {
 public:
  void Show(int pageCount);  // from the first one on, with the list's data read anew

  void Bind(Binder& bind) override;
  void Awake() override;
  void OnEnable() override { TurnByItself(); }
  void OnDisable() override { turning.Cancel(); }

 private:
  Ref<ListView> scroller;
  Ref<Object> indexMarkerContainer;
  std::vector<Ref<Image>> indexMarkersList;
  double turnEvery = 0;  // seconds; 0: never
  bool thereAndBack = false, forward = true;
  Timer turning;
  int currentPage = 0;
  float dragStart = 0;

  void MarkPage(int page);
  void TurnPage();
  void NextPage();
  void TurnByItself();
};
