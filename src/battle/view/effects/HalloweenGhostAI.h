#pragma once
#include "engine/core/Tween.h"
#include "engine/ui/Clips.h"
#include "engine/ui/Image.h"
#include "engine/ui/TriggerVolume.h"

// A ghost that walks to and fro between two places, before or behind the referee. It fades where the referee
// passes through it, and flees from one that walks.
class HalloweenGhostAI : public Component {
 public:
  void ScareGhost();
  bool IsScared() const { return isScared; }
  bool IsInvisible() const { return isInvisible; }

  void Bind(Binder& bind) override;
  void Start() override;
  void Update() override;

 private:
  Ref<Object> leftPatrolPoint, rightPatrolPoint, refereeTransform;
  Ref<Object> behind, inFront;  // layers before and after the referee's
  Ref<Image> ghostImage;
  Ref<Clips> ghostAnimator;
  std::string happyGhost, scaredGhost, turnTriggerName = "LeftGhostTurn";
  bool willStartGoingLeft = false;

  bool isScared = false, isInvisible = false, headsLeft = false;
  Vec3 currentStartPoint;
  double currentJourneyStartTime = 0, currentTravelTime = 0;
  float refereeX = 0;  // in the last frame
  bool refereeWalks = false;

  Object& Target() const { return headsLeft ? *leftPatrolPoint : *rightPatrolPoint; }
  void BeginJourney();
  void Turn();
  void WatchReferee();
  void OnTriggerEnter(const TriggerVolume& other);
  void Fade();
};
