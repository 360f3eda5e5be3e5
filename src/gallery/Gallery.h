#pragma once
#include <vector>

#include "engine/core/Object.h"
#include "ui/navigation/BottomTabBarController.h"
#include "ui/navigation/TabBarController.h"

class EmptyStateHelper;

// Shows every part that screens are made of, to look at and to try out: ./play --scene Gallery
class Gallery : public Component, public TabBarDelegate, public BottomTabBarDelegate {
 public:
  void Bind(Binder& bind) override;
  void Start() override;
  void TabBarButtonPressed(int tab) override;
  void BottomTabBarButtonPressed(int tab) override;

 private:
  std::vector<Ref<Object>> pages;
  Ref<EmptyStateHelper> emptyState;

  void AskPressed();
  void ErrorPressed();
  void BannerPressed();
  void TaskPressed();
  void OptionsPressed();
  void LoadingPressed();
  void LanguagePressed();
  void CodePressed();
  void PanelPressed();
  void SettingsPressed();
  void HelpPressed();
};
