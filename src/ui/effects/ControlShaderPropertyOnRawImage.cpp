/*
 * Runs one named material value from a start to an end number by a tween, then rests if a pause is
 * set, and loops the two as a sequence. Play and Stop share one handle, so a new Play ends the run
 * before it. Without a Graphic on the object nothing is written.
 */
#include "ui/effects/ControlShaderPropertyOnRawImage.h"

#include "engine/core/Sequence.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Graphic.h"

namespace {
Registered<ControlShaderPropertyOnRawImage> registered;
}

void ControlShaderPropertyOnRawImage::Bind(Binder& bind) {
  bind.Value("property", property).Value("from", from).Value("to", to).Value("seconds", seconds);
  bind.Value("pause", pause).Value("loops", loops).Value("playsAtOnce", playsAtOnce);
}

void ControlShaderPropertyOnRawImage::OnEnable() {
  if (playsAtOnce) Play();
}

void ControlShaderPropertyOnRawImage::SetPropertyValue(float value) {
  if (auto* graphic = object().Get<Graphic>()) graphic->SetMaterial(property, value);
}

void ControlShaderPropertyOnRawImage::Play() {
  Stop();
  Sequence run(this);
  run.Append(TweenValue(this, from, to, seconds, [this](float value) { SetPropertyValue(value); }));
  // The rest is part of the looped sequence: with 1 second and a pause of 2, runs start 3 seconds
  // apart.
  if (pause > 0) run.Interval(pause);
  run.Loops(loops);
  running = run;
}

void ControlShaderPropertyOnRawImage::Stop() { running.Kill(); }

void ControlShaderPropertyOnRawImage::UpdateMaterial() {
  if (auto* graphic = object().Get<Graphic>()) graphic->material.emplace();
}
