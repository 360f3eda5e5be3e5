#pragma once
#include "engine/ui/ClipTable.h"

// Plays the animation states of an object, written inside its element:
//
//   <Clips>
//     <Trigger name="open"/>  <Parameter name="score" value="0"/>
//     <Clip name="idle" loop="true">
//       <Track property="scale" keys="0: 1; 0.5: 1.05 inOutSine; 1: 1 inOutSine"/>
//       <Go to="opening" when="open"/>
//     </Clip>
//     <Clip name="opening">
//       <Track part="lid" property="rotation" keys="0: 0; 0.4: 110 outBack"/>
//       <Call at="0.3" action="ShowContents"/>
//       <Go to="idle"/>                                        <!-- at the end -->
//     </Clip>
//     <Go to="idle" when="score > 3, !open"/>                  <!-- from any state -->
//   </Clips>
//
// The first clip plays at each showing. Actions are those that a class above binds, as for a click.
class Clips : public Component, public ReadsMarkup {
 public:
  Clips() = default;
  Clips(const Clips& other) : Component(other), speed(other.speed), table(other.table) {}

  float speed = 1;                  // 0 holds it
  Event<const std::string&> ended;  // a clip that doesn't loop has come to its end

  void Play(std::string_view clip, float normalizedTime = 0);
  const std::string& Playing() const { return clip->name; }
  bool IsPlaying(std::string_view name) const { return clip && clip->name == name && NormalizedTime() < 1; }
  // 0 to 1; a looping clip counts on: 2.5 is the middle of its third round.
  float NormalizedTime() const;

  void SetTrigger(std::string_view name) { Set(name, 1); }  // back to unset once a way has taken it
  void SetInt(std::string_view name, int value) { Set(name, value); }
  void SetFloat(std::string_view name, float value) { Set(name, value); }
  bool GetBool(std::string_view name) const { return Get(name) != 0; }

  void Read(const Markup& markup) override;
  void Awake() override;
  void OnEnable() override;
  void Update() override;

 private:
  void Set(std::string_view name, double value);
  double Get(std::string_view name) const;
  void Pose();
  void CallBetween(double from, double to);
  bool TakeWay(const std::vector<ClipTable::Way>& ways);

  std::shared_ptr<const ClipTable> table;
  std::map<std::string, ClipTable::Parameter, std::less<>> parameters;
  const ClipTable::Clip* clip = nullptr;
  std::vector<Ref<Object>> parts;  // of the clip's tracks
  double time = 0;
  bool starting = false, hasEnded = false;
  int plays = 0;  // tells a call that it has changed the clip
};
