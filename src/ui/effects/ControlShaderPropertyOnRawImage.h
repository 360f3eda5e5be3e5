#pragma once
#include <string>

#include "engine/core/Tween.h"

// Drives one value of its picture's material to and fro, such as a dissolve or a shine.
//
//   <TarvoRawImage components="ControlShaderPropertyOnRawImage" property="_Cutoff" from="1" to="0"/>
class ControlShaderPropertyOnRawImage : public Component {
 public:
  std::string property = "_ShineDistance";
  float from = 0, to = 1;
  double seconds = 1, pause = 0;  // of one run, and after it
  int loops = Tween::Endless;
  bool playsAtOnce = false;

  void SetPropertyValue(float value);
  void Play();
  void Stop();
  void UpdateMaterial();  // a fresh one, without what others set

  void Bind(Binder& bind) override;
  void OnEnable() override;

 private:
  Tween running;
};
