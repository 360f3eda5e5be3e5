#pragma once
#include "crafting/formulas/CraftingRecords.h"
#include "engine/core/Object.h"

class CraftingActiveGridController;
class CraftingBuildView;
class CraftingLockView;
class CraftingSlot;
class GenericCameraController;
class GenericNavBarController;

// The crafting screen: the player's slots, and beside them the builder and the cards of a running job.
class CraftingViewController : public Component {
 public:
  void LoadCraftingFusionData();
  // With a generator that the player has; nothing happens while all slots for it are busy.
  void BeginPaidCraft(int generatorID);

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  std::vector<Ref<CraftingSlot>> craftingSlots;
  Ref<Object> mainCanvas, loadingSpinner, tryAgain;
  Ref<GenericCameraController> camera;
  Ref<GenericNavBarController> navBar;
  Ref<CraftingLockView> lockView;
  Ref<CraftingBuildView> craftingBuildView;
  Ref<CraftingActiveGridController> activeGrid;

  void PopulateSlotsWithContainers();
  void BeginCraftingButtonPressed(CraftingSlot& slot);
  void OpenBuilder(int generator);
  void ShowSlots();
  void ViewInProgressCraftForSlot(CraftingSlot& slot);
  Routine Cancel(Fusion job);
  Routine Claim(Fusion job);
  void ActiveSceneChanged(const std::string& to);
  void NavBarBackButtonPressed();
};
