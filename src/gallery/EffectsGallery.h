#pragma once
#include "engine/core/Object.h"

class ControlShaderPropertyOnRawImage;
class CurrencyContainerController;
class ImageFillChain;
class JumpingLetters;
class ParticleHandler;
class PieChart;
class SpeechBubble;
class StarBurst;
class TarvoRawImage;

// All effects at work on one screen.
class EffectsGallery : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  void RewardPressed();
  void NextAlbum();
  void BackPressed();

  Ref<CurrencyContainerController> currency;
  Ref<StarBurst> burst;
  Ref<JumpingLetters> title;
  Ref<PieChart> chart;
  Ref<SpeechBubble> bubble;
  Ref<ImageFillChain> chain;
  Ref<Object> chest;
  std::vector<Ref<TarvoRawImage>> cards;
  std::vector<Ref<ParticleHandler>> sparkles;
  int album = -1;
};
