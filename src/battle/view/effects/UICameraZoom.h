#pragma once
#include "engine/core/Object.h"

// Imitates a camera that comes nearer: scales the scenery and lets its layers slide against each other. Its
// amount can be driven by the layout:
//
//   <Object components="UICameraZoom" zoomFactor="1.1" offset="0 -30">
//     <Object id="gameContainer"> ... <Object id="movementContainer"/> ... </Object>
//     <TweenPlayer property="zoomAmount" from="0" to="1" duration="4" autoplay="true"/>
//   </Object>
class UICameraZoom : public Component {
 public:
  float zoomFactor = 1.1f;  // the container's scale at full zoom
  Vec2 offset;              // by which the layers slide at full zoom
  Ref<Object> gameContainer;
  std::vector<Ref<Object>> movementContainers;
  float zoomAmount = 0;     // 0 to 1
  bool isDisabled = false;  // all stays as it is

  virtual void Setup();
  virtual void ApplyZoom(float amount);

  void Bind(Binder& bind) override;
  void Start() override { Setup(); }
  void Update() override {
    if (!isDisabled) ApplyZoom(zoomAmount);
  }

 protected:
  static void OffsetObjectsFromStartPositionsInDirectionByAmount(const std::vector<Ref<Object>>& objects,
                                                                 const std::vector<Vec2>& initialPositions,
                                                                 Vec2 direction, float amount);

 private:
  std::vector<Vec2> startPositions;
};
