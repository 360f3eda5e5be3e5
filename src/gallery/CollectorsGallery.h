#pragma once
#include "engine/core/Object.h"
#include "ui/navigation/TabBarController.h"

class FloatingCardStackContainerAnimation;
class VFXFusion;
class VFXFusionV2;

// What collectors may need and no screen has a place for: pieces of the shop, of decks, crafting and trades.
class CollectorsGallery : public Component, public TabBarDelegate {
 public:
  void Bind(Binder& bind) override;
  void Start() override;
  void TabBarButtonPressed(int tab) override;

 private:
  std::vector<Ref<Object>> pages;
  Ref<Object> shopPage, decksPage, tradesPage;
  Ref<VFXFusion> fusion;
  Ref<VFXFusionV2> stacks;
  std::string sleeve;  // the chosen one

  void ShowShop();
  void ShowSleeves();
  void ShowPosts();
  void StacksPressed();
  void MoveStacks(float FloatingCardStackContainerAnimation::*motion);
};
